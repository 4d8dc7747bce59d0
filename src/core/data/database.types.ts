// Written by `npm run db:types` from the migrations.

export type Json = string | number | boolean | null | { [key: string]: Json | undefined } | Json[];

/**
 * The generic argument for a Supabase client: a query on a table name is typed by looking that
 * name up here, so results, payloads and embeds are checked at compile time. The types are erased
 * when the program is built and validate nothing at run time. A column change therefore starts in
 * a migration and reaches this type by rerunning the script; a hand edit would change what the
 * compiler believes without changing the database.
 */
export type Database = {
  /**
   * The client resolves names under a schema key and uses public unless told otherwise. Tables,
   * views, functions, enums and composite types are separate namespaces below it, which is why a
   * table and a function can both be called recipes.
   */
  public: {
    /**
     * Each table has the same four parts. Row is what a select returns, Insert is what a new
     * record accepts, Update is what a patch accepts, and Relationships lists the foreign keys
     * that can be followed to another table. A column has to agree across the first three, so they
     * change together.
     */
    Tables: {
      academic_class_sessions: {
        /**
         * In a Row each column is present, and null is spelled out where the column allows it.
         * Reading end_time therefore needs a null check, while reading start_time does not. A
         * select that names a few columns gets just those picked from this shape.
         */
        Row: {
          id: string;
          user_id: string;
          subject_id: string;
          start_time: string;
          end_time: string | null;
          /**
           * Nullable here, whereas the weekly fitness routine requires its day_of_week. The type
           * is a plain number, so neither the range nor the day that counts as first is enforced
           * by the compiler.
           */
          day_of_week: number | null;
          classroom: string | null;
          location: string | null;
          notification_minutes: number | null;
          created_at: string;
          updated_at: string | null;
        };
        /**
         * A key without a question mark has to be supplied, because its column is neither nullable
         * nor filled by the database. Here that leaves user_id, subject_id and start_time: an
         * object with those three compiles, and id and created_at come from column defaults.
         */
        Insert: {
          id?: string;
          user_id: string;
          subject_id: string;
          start_time: string;
          end_time?: string | null;
          day_of_week?: number | null;
          classroom?: string | null;
          location?: string | null;
          notification_minutes?: number | null;
          created_at?: string;
          updated_at?: string | null;
        };
        /**
         * Every key is optional, so a patch lists only what changes. Leaving classroom out keeps
         * the stored value, while classroom: null clears it. A key set to undefined disappears
         * when the body is turned into JSON, so it acts like a key left out.
         */
        Update: {
          id?: string;
          user_id?: string;
          subject_id?: string;
          start_time?: string;
          end_time?: string | null;
          day_of_week?: number | null;
          classroom?: string | null;
          location?: string | null;
          notification_minutes?: number | null;
          created_at?: string;
          updated_at?: string | null;
        };
        /**
         * The client's select parser reads this tuple to type embedded records. An entry describes
         * a foreign key held by this table; the reverse direction, from a subject to its sessions,
         * is worked out from the same entry.
         */
        Relationships: [
          {
            foreignKeyName: 'academic_class_sessions_subject_id_user_id_fkey';
            /**
             * The two lists pair up by position: subject_id matches id and user_id matches
             * user_id. A session with subject_id s1 and user_id u1 needs a subject whose id is s1
             * and whose user_id is also u1, so a session cannot be attached to another user's
             * subject.
             */
            columns: ["subject_id","user_id"];
            /**
             * False means many sessions may share one subject. An embed from session to subject is
             * typed as a single object, and an embed from subject to sessions as an array.
             */
            isOneToOne: false;
            referencedRelation: 'academic_subjects';
            referencedColumns: ["id","user_id"];
          },
        ];
      };
      /**
       * Has no user_id of its own: an item's owner is found by following grade_id to
       * academic_grades. A query that needs one user's items has to go through the parent grade.
       */
      academic_grade_items: {
        Row: {
          id: string;
          grade_id: string;
          name: string | null;
          /**
           * Weight and score may each be null, which is different from zero. An item without a
           * score has to be left out of an average rather than counted: scores 8 and null average
           * 8 if the null is skipped, but 4 if it is read as 0.
           */
          weight: number | null;
          score: number | null;
          created_at: string;
          entered_scale: string | null;
        };
        Insert: {
          id?: string;
          /**
           * The one required key of a new item, so the parent grade has to exist first. Name,
           * weight and score can be filled in by later updates.
           */
          grade_id: string;
          name?: string | null;
          weight?: number | null;
          score?: number | null;
          created_at?: string;
          entered_scale?: string | null;
        };
        Update: {
          id?: string;
          grade_id?: string;
          name?: string | null;
          weight?: number | null;
          score?: number | null;
          created_at?: string;
          entered_scale?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'academic_grade_items_grade_id_fkey';
            columns: ["grade_id"];
            isOneToOne: false;
            referencedRelation: 'academic_grades';
            referencedColumns: ["id"];
          },
        ];
      };
      /**
       * Holds a stored average next to the separate item records. Nothing in these types ties the
       * two together, so code that changes an item cannot assume from the types that average has
       * followed.
       */
      academic_grades: {
        Row: {
          id: string;
          user_id: string;
          /**
           * Nullable, so a grade can exist without a subject. Code that groups grades by subject
           * needs a place for those rows, and an embedded subject can be null.
           */
          subject_id: string | null;
          title: string | null;
          weight: number | null;
          average: number | null;
          color: string | null;
          trend: string | null;
          created_at: string;
          updated_at: string | null;
          entered_scale: string | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          subject_id?: string | null;
          title?: string | null;
          weight?: number | null;
          average?: number | null;
          color?: string | null;
          trend?: string | null;
          created_at?: string;
          updated_at?: string | null;
          entered_scale?: string | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          subject_id?: string | null;
          title?: string | null;
          weight?: number | null;
          average?: number | null;
          color?: string | null;
          trend?: string | null;
          created_at?: string;
          updated_at?: string | null;
          entered_scale?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'academic_grades_subject_id_user_id_fkey';
            columns: ["subject_id","user_id"];
            isOneToOne: false;
            referencedRelation: 'academic_subjects';
            referencedColumns: ["id","user_id"];
          },
        ];
      };
      /**
       * Ownership runs through project_id, since there is no user_id column here. A subtask's
       * title and parent are required, and its completion flag has a database default.
       */
      academic_project_subtasks: {
        Row: {
          id: string;
          project_id: string;
          title: string;
          is_completed: boolean;
          created_at: string;
        };
        Insert: {
          id?: string;
          project_id: string;
          title: string;
          is_completed?: boolean;
          created_at?: string;
        };
        Update: {
          id?: string;
          project_id?: string;
          title?: string;
          is_completed?: boolean;
          created_at?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'academic_project_subtasks_project_id_fkey';
            columns: ["project_id"];
            isOneToOne: false;
            referencedRelation: 'academic_projects';
            referencedColumns: ["id"];
          },
        ];
      };
      /**
       * Referenced in two ways: subtasks and project members point at id alone, while resources
       * point at id together with user_id. A change to the key columns of this table affects all
       * three.
       */
      academic_projects: {
        Row: {
          id: string;
          user_id: string;
          subject_id: string | null;
          title: string;
          type: string;
          due_date: string | null;
          due_time: string | null;
          end_time: string | null;
          color: string | null;
          members: string | null;
          details: string | null;
          notification_minutes: number | null;
          progress: number | null;
          status: string | null;
          /**
           * Three states are possible here, unlike the subtask flag of the same name, which is
           * never null. A filter for is_completed equal to false misses the null rows, because in
           * SQL a comparison with null is not true.
           */
          is_completed: boolean | null;
          created_at: string;
          updated_at: string | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          subject_id?: string | null;
          title: string;
          /**
           * Optional although the Row type is never null, which means the column has a default.
           * Passing null explicitly is a compile error; leaving the key out is the way to get the
           * default.
           */
          type?: string;
          due_date?: string | null;
          due_time?: string | null;
          end_time?: string | null;
          color?: string | null;
          members?: string | null;
          details?: string | null;
          notification_minutes?: number | null;
          progress?: number | null;
          status?: string | null;
          is_completed?: boolean | null;
          created_at?: string;
          updated_at?: string | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          subject_id?: string | null;
          title?: string;
          type?: string;
          due_date?: string | null;
          due_time?: string | null;
          end_time?: string | null;
          color?: string | null;
          members?: string | null;
          details?: string | null;
          notification_minutes?: number | null;
          progress?: number | null;
          status?: string | null;
          is_completed?: boolean | null;
          created_at?: string;
          updated_at?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'academic_projects_subject_id_user_id_fkey';
            columns: ["subject_id","user_id"];
            isOneToOne: false;
            referencedRelation: 'academic_subjects';
            referencedColumns: ["id","user_id"];
          },
        ];
      };
      /**
       * A resource can hang from a subject, a project, both or neither, as both ids are nullable.
       * Nothing here makes one exclude the other, so a listing by subject and a listing by project
       * may show the same resource twice.
       */
      academic_resources: {
        Row: {
          id: string;
          user_id: string;
          subject_id: string | null;
          project_id: string | null;
          title: string;
          type: string;
          url: string | null;
          size: number | null;
          category: string | null;
          notes: string | null;
          created_at: string;
          updated_at: string | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          subject_id?: string | null;
          project_id?: string | null;
          title: string;
          /**
           * Required here, while academic_projects lets its type default. The allowed words are
           * not part of the type: it is a plain string, so the compiler accepts any spelling.
           */
          type: string;
          url?: string | null;
          size?: number | null;
          category?: string | null;
          notes?: string | null;
          created_at?: string;
          updated_at?: string | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          subject_id?: string | null;
          project_id?: string | null;
          title?: string;
          type?: string;
          url?: string | null;
          size?: number | null;
          category?: string | null;
          notes?: string | null;
          created_at?: string;
          updated_at?: string | null;
        };
        /**
         * Both keys carry user_id as their second column, so the one owner on the resource has to
         * match the owner of the project and the owner of the subject it names.
         */
        Relationships: [
          {
            foreignKeyName: 'academic_resources_project_id_user_id_fkey';
            columns: ["project_id","user_id"];
            isOneToOne: false;
            referencedRelation: 'academic_projects';
            referencedColumns: ["id","user_id"];
          },
          {
            foreignKeyName: 'academic_resources_subject_id_user_id_fkey';
            columns: ["subject_id","user_id"];
            isOneToOne: false;
            referencedRelation: 'academic_subjects';
            referencedColumns: ["id","user_id"];
          },
        ];
      };
      /**
       * The top of the academic chain: subjects point to semesters, and sessions, grades, projects
       * and resources point to subjects. Rows have to be created from this end down, since a
       * foreign key needs its target to exist.
       */
      academic_semesters: {
        Row: {
          id: string;
          user_id: string;
          name: string;
          start_date: string | null;
          end_date: string | null;
          progress: number | null;
          total_weeks: number | null;
          current_week: number | null;
          gpa: number | null;
          color: string | null;
          /**
           * The flag and archived_at are independent columns. The types allow is_archived to be
           * true while archived_at is null, so code that archives should write both in one update
           * and code that reads should not infer one from the other.
           */
          is_archived: boolean;
          archived_at: string | null;
          created_at: string;
          /**
           * Never null and filled by default on insert, unlike updated_at on the other academic
           * tables, which may be null. Sorting code shared between them has to handle the nullable
           * form.
           */
          updated_at: string;
        };
        Insert: {
          id?: string;
          user_id: string;
          name: string;
          start_date?: string | null;
          end_date?: string | null;
          progress?: number | null;
          total_weeks?: number | null;
          current_week?: number | null;
          gpa?: number | null;
          color?: string | null;
          is_archived?: boolean;
          archived_at?: string | null;
          created_at?: string;
          updated_at?: string;
        };
        Update: {
          id?: string;
          user_id?: string;
          name?: string;
          start_date?: string | null;
          end_date?: string | null;
          progress?: number | null;
          total_weeks?: number | null;
          current_week?: number | null;
          gpa?: number | null;
          color?: string | null;
          is_archived?: boolean;
          archived_at?: string | null;
          created_at?: string;
          updated_at?: string;
        };
        /**
         * Empty because this table holds no listed foreign key of its own. Subjects can still be
         * embedded under a semester, since that link is declared on academic_subjects.
         */
        Relationships: [];
      };
      /**
       * The hub that sessions, grades, projects and resources refer to by id and user_id together.
       * A subject may stand outside any semester, because semester_id is nullable.
       */
      academic_subjects: {
        Row: {
          id: string;
          user_id: string;
          semester_id: string | null;
          name: string;
          code: string | null;
          credits: number | null;
          color: string | null;
          professor_name: string | null;
          professor_email: string | null;
          professor: string | null;
          /**
           * Free-form JSON, so the compiler knows nothing of its fields. A reader has to narrow it
           * first, checking for null, then for array or object, before using any property.
           */
          schedule: Json | null;
          notification_minutes: number | null;
          created_at: string;
          updated_at: string | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          semester_id?: string | null;
          name: string;
          code?: string | null;
          credits?: number | null;
          color?: string | null;
          professor_name?: string | null;
          professor_email?: string | null;
          professor?: string | null;
          schedule?: Json | null;
          notification_minutes?: number | null;
          created_at?: string;
          updated_at?: string | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          semester_id?: string | null;
          name?: string;
          code?: string | null;
          credits?: number | null;
          color?: string | null;
          professor_name?: string | null;
          professor_email?: string | null;
          professor?: string | null;
          schedule?: Json | null;
          notification_minutes?: number | null;
          created_at?: string;
          updated_at?: string | null;
        };
        /**
         * The owner is part of the key here too, so a subject can only name a semester that has
         * the same user_id.
         */
        Relationships: [
          {
            foreignKeyName: 'academic_subjects_semester_id_user_id_fkey';
            columns: ["semester_id","user_id"];
            isOneToOne: false;
            referencedRelation: 'academic_semesters';
            referencedColumns: ["id","user_id"];
          },
        ];
      };
      /**
       * A new announcement needs just a title and a message; type, display_type and is_active take
       * database defaults when left out. Code that relies on a particular value for these should
       * set it instead of depending on the default.
       */
      app_announcements: {
        Row: {
          id: string;
          title: string;
          message: string;
          /**
           * JSON rather than a child table, in contrast with the changelog, which keeps one record
           * per language. Changing one language here means reading the value, editing it and
           * writing the whole column back.
           */
          translations: Json | null;
          type: string;
          display_type: string;
          is_active: boolean;
          /**
           * Either end of the period may be null, independently of is_active. Code that tests
           * whether an announcement applies now has to treat a missing start or end as its own
           * case, because comparing a date with null in SQL gives neither true nor false.
           */
          starts_at: string | null;
          ends_at: string | null;
          last_sent_at: string | null;
          target_url: string | null;
          target_button_text: string | null;
          link: string | null;
          /**
           * Nullable, so an announcement need not have a known creator, and an embedded app_users
           * record can be null.
           */
          created_by: string | null;
          created_at: string;
        };
        Insert: {
          id?: string;
          title: string;
          message: string;
          translations?: Json | null;
          type?: string;
          display_type?: string;
          is_active?: boolean;
          starts_at?: string | null;
          ends_at?: string | null;
          last_sent_at?: string | null;
          target_url?: string | null;
          target_button_text?: string | null;
          link?: string | null;
          created_by?: string | null;
          created_at?: string;
        };
        Update: {
          id?: string;
          title?: string;
          message?: string;
          translations?: Json | null;
          type?: string;
          display_type?: string;
          is_active?: boolean;
          starts_at?: string | null;
          ends_at?: string | null;
          last_sent_at?: string | null;
          target_url?: string | null;
          target_button_text?: string | null;
          link?: string | null;
          created_by?: string | null;
          created_at?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'app_announcements_created_by_fkey';
            columns: ["created_by"];
            isOneToOne: false;
            referencedRelation: 'app_users';
            referencedColumns: ["id"];
          },
        ];
      };
      /**
       * A new entry needs only its action. The acting user, target and details are optional, so a
       * reader must be able to show an entry that has none of them.
       */
      app_audit_logs: {
        Row: {
          id: string;
          user_id: string | null;
          action: string;
          /**
           * A plain nullable id without a foreign key: the Relationships list covers user_id only.
           * It cannot be embedded, and the record it names may no longer exist.
           */
          target_id: string | null;
          details: Json | null;
          created_at: string;
        };
        Insert: {
          id?: string;
          user_id?: string | null;
          action: string;
          target_id?: string | null;
          details?: Json | null;
          created_at?: string;
        };
        Update: {
          id?: string;
          user_id?: string | null;
          action?: string;
          target_id?: string | null;
          details?: Json | null;
          created_at?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'app_audit_logs_user_id_fkey';
            columns: ["user_id"];
            isOneToOne: false;
            referencedRelation: 'app_users';
            referencedColumns: ["id"];
          },
        ];
      };
      /**
       * Has no id column, so a text is addressed by changelog_id and language together. An update
       * that filters on changelog_id alone would hit the texts in all languages of that changelog.
       */
      app_changelog_translations: {
        Row: {
          changelog_id: string;
          language: string;
          content: string;
        };
        /**
         * All three keys are required. The changelog has to be inserted first, because its
         * generated id is needed here.
         */
        Insert: {
          changelog_id: string;
          language: string;
          content: string;
        };
        Update: {
          changelog_id?: string;
          language?: string;
          content?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'app_changelog_translations_changelog_id_fkey';
            columns: ["changelog_id"];
            isOneToOne: false;
            referencedRelation: 'app_changelogs';
            referencedColumns: ["id"];
          },
        ];
      };
      app_changelogs: {
        Row: {
          id: string;
          /**
           * A string, so ordering by it compares characters: 1.10 sorts before 1.9. To list
           * entries by age, created_at is the column to use.
           */
          version: string;
          created_at: string;
        };
        Insert: {
          id?: string;
          version: string;
          created_at?: string;
        };
        Update: {
          id?: string;
          version?: string;
          created_at?: string;
        };
        Relationships: [];
      };
      /**
       * Records which table was touched, when and by which user. The changes_elsewhere function
       * returns rows of exactly this shape, so a column added here also shows up in that
       * function's result type.
       */
      app_changes: {
        Row: {
          id: string;
          user_id: string;
          table_name: string;
          /**
           * Null and an empty array are distinct values. A reader should handle null separately,
           * since calling an array method on it throws.
           */
          row_ids: string[] | null;
          page: string | null;
          changed_at: string;
        };
        Insert: {
          id?: string;
          user_id: string;
          table_name: string;
          row_ids?: string[] | null;
          page?: string | null;
          changed_at?: string;
        };
        Update: {
          id?: string;
          user_id?: string;
          table_name?: string;
          row_ids?: string[] | null;
          page?: string | null;
          changed_at?: string;
        };
        Relationships: [];
      };
      /**
       * One table serves several kinds of invite. Both people are required when an invite is
       * created, while status starts from a database default.
       */
      app_collaboration_invites: {
        Row: {
          id: string;
          sender_id: string;
          receiver_id: string;
          type: string;
          /**
           * Read together with type. It has no foreign key, so the database does not tie it to one
           * table through this list and an invite cannot embed its target; the target has to be
           * fetched by id in a second query.
           */
          target_id: string;
          title: string;
          status: string;
          created_at: string;
          updated_at: string | null;
        };
        Insert: {
          id?: string;
          sender_id: string;
          receiver_id: string;
          type: string;
          target_id: string;
          title: string;
          status?: string;
          created_at?: string;
          updated_at?: string | null;
        };
        Update: {
          id?: string;
          sender_id?: string;
          receiver_id?: string;
          type?: string;
          target_id?: string;
          title?: string;
          status?: string;
          created_at?: string;
          updated_at?: string | null;
        };
        /**
         * Two keys lead to app_users, so an embed of app_users alone is ambiguous. The query has
         * to name the key, for example app_users!app_collaboration_invites_sender_id_fkey for the
         * sender.
         */
        Relationships: [
          {
            foreignKeyName: 'app_collaboration_invites_receiver_id_fkey';
            columns: ["receiver_id"];
            isOneToOne: false;
            referencedRelation: 'app_users';
            referencedColumns: ["id"];
          },
          {
            foreignKeyName: 'app_collaboration_invites_sender_id_fkey';
            columns: ["sender_id"];
            isOneToOne: false;
            referencedRelation: 'app_users';
            referencedColumns: ["id"];
          },
        ];
      };
      /**
       * Several versions of a document can be kept side by side, told apart by type and version,
       * with is_active marking a row separately from its number. The highest version and the
       * active one are therefore different questions.
       */
      app_legal_documents: {
        Row: {
          id: string;
          type: string;
          content: string;
          version: number;
          is_active: boolean;
          created_by: string | null;
          created_at: string;
        };
        Insert: {
          id?: string;
          type: string;
          content: string;
          /**
           * No default exists, so whoever inserts the document has to work out the number. It is
           * numeric, which makes 10 sort after 9, unlike the string version on changelogs.
           */
          version: number;
          is_active?: boolean;
          created_by?: string | null;
          created_at?: string;
        };
        Update: {
          id?: string;
          type?: string;
          content?: string;
          version?: number;
          is_active?: boolean;
          created_by?: string | null;
          created_at?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'app_legal_documents_created_by_fkey';
            columns: ["created_by"];
            isOneToOne: false;
            referencedRelation: 'app_users';
            referencedColumns: ["id"];
          },
        ];
      };
      /**
       * Only the user and the date are needed for an entry. All the observations are nullable, so
       * a record can exist with nothing filled in, and finding a row does not mean that any
       * particular value was logged.
       */
      app_menstrual_logs: {
        Row: {
          id: string;
          user_id: string;
          date: string;
          flow_level: string | null;
          mood: string | null;
          energy_level: number | null;
          /**
           * An update replaces the whole array. To add one symptom, read the current list, treat
           * null as empty, append and send the full result; sending just the new symptom would
           * drop the others.
           */
          symptoms: string[] | null;
          notes: string | null;
          created_at: string;
          updated_at: string | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          date: string;
          flow_level?: string | null;
          mood?: string | null;
          energy_level?: number | null;
          symptoms?: string[] | null;
          notes?: string | null;
          created_at?: string;
          updated_at?: string | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          date?: string;
          flow_level?: string | null;
          mood?: string | null;
          energy_level?: number | null;
          symptoms?: string[] | null;
          notes?: string | null;
          created_at?: string;
          updated_at?: string | null;
        };
        Relationships: [];
      };
      /**
       * Keyed by user_id, with no id column. Inserting user_id alone is enough, since is_enabled
       * has a default and the remaining columns may be null.
       */
      app_menstrual_settings: {
        Row: {
          user_id: string;
          is_enabled: boolean;
          /**
           * Cycle and period length may be null, so a prediction from last_period_date needs a
           * fallback or has to be skipped. Adding null to a number in JavaScript yields the number
           * itself: 10 + null is 10, which would hide the gap.
           */
          avg_cycle_length: number | null;
          avg_period_length: number | null;
          last_period_date: string | null;
          regularity: string | null;
          updated_at: string | null;
        };
        Insert: {
          user_id: string;
          is_enabled?: boolean;
          avg_cycle_length?: number | null;
          avg_period_length?: number | null;
          last_period_date?: string | null;
          regularity?: string | null;
          updated_at?: string | null;
        };
        Update: {
          user_id?: string;
          is_enabled?: boolean;
          avg_cycle_length?: number | null;
          avg_period_length?: number | null;
          last_period_date?: string | null;
          regularity?: string | null;
          updated_at?: string | null;
        };
        Relationships: [];
      };
      /**
       * The id is required on insert, unlike in most tables here where the database fills it. The
       * caller chooses it, so code can refer to a module by an id known in advance.
       */
      app_modules: {
        Row: {
          id: string;
          name: string;
          is_active: boolean;
        };
        Insert: {
          id: string;
          name: string;
          is_active?: boolean;
        };
        Update: {
          id?: string;
          name?: string;
          is_active?: boolean;
        };
        Relationships: [];
      };
      /**
       * Joins projects and users, which lets one project have many members and one user many
       * projects. With no id column, a membership is addressed by project_id and user_id together;
       * a delete filtered on just one of them removes more than one membership.
       */
      app_project_members: {
        Row: {
          project_id: string;
          user_id: string;
          role: string;
          created_at: string;
        };
        Insert: {
          project_id: string;
          user_id: string;
          /**
           * Has a default, so leaving it out does not leave the role empty. It is a plain string
           * and is not linked to app_roles, which serves app_user_roles.
           */
          role?: string;
          created_at?: string;
        };
        Update: {
          project_id?: string;
          user_id?: string;
          role?: string;
          created_at?: string;
        };
        /**
         * Because this table references both sides, PostgREST can also cross it and embed
         * app_users under academic_projects directly. The project's own user_id is a separate
         * column, so the owner is not necessarily among the member records.
         */
        Relationships: [
          {
            foreignKeyName: 'app_project_members_project_id_fkey';
            columns: ["project_id"];
            isOneToOne: false;
            referencedRelation: 'academic_projects';
            referencedColumns: ["id"];
          },
          {
            foreignKeyName: 'app_project_members_user_id_fkey';
            columns: ["user_id"];
            isOneToOne: false;
            referencedRelation: 'app_users';
            referencedColumns: ["id"];
          },
        ];
      };
      /**
       * Users receive roles through app_user_roles, which stores the role's id. Renaming a role
       * leaves those assignments intact, but breaks any code that compares the name.
       */
      app_roles: {
        Row: {
          id: string;
          name: string;
        };
        Insert: {
          id?: string;
          name: string;
        };
        Update: {
          id?: string;
          name?: string;
        };
        Relationships: [];
      };
      /**
       * A key-value table: key identifies the setting and value holds JSON. The type is the same
       * for each key, so the reader has to know and check the shape that belongs to the key it
       * asked for.
       */
      app_system_settings: {
        Row: {
          key: string;
          /**
           * Null can mean a setting stored without a value, which is different from no row at all.
           * A lookup has to allow for both cases.
           */
          value: Json | null;
          updated_at: string;
        };
        Insert: {
          key: string;
          value?: Json | null;
          updated_at?: string;
        };
        Update: {
          key?: string;
          value?: Json | null;
          updated_at?: string;
        };
        Relationships: [];
      };
      /**
       * The user and token are separate columns with no single-user limit expressed in the type,
       * so a reader should expect a list of tokens for a user. Refreshing one means filtering on
       * token as well as user_id.
       */
      app_user_fcm_tokens: {
        Row: {
          user_id: string;
          token: string;
          device_type: string | null;
          /**
           * This table has its own timestamp name instead of updated_at. The default fills it on
           * insert; a later update has to send it if the types are all one relies on.
           */
          last_updated: string;
        };
        Insert: {
          user_id: string;
          token: string;
          device_type?: string | null;
          last_updated?: string;
        };
        Update: {
          user_id?: string;
          token?: string;
          device_type?: string | null;
          last_updated?: string;
        };
        Relationships: [];
      };
      /**
       * Stores settings as one JSON value per record. Writing preferences replaces the whole
       * value, so changing one setting needs the current object merged with the change first.
       */
      app_user_preferences: {
        Row: {
          id: string;
          user_id: string;
          /**
           * The column is not nullable, yet the compiler still accepts null here, because Json
           * itself includes null. A null sent in the request becomes an SQL null and is refused by
           * the database.
           */
          preferences: Json;
          created_at: string;
          updated_at: string | null;
          changes: Json | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          preferences?: Json;
          created_at?: string;
          updated_at?: string | null;
          changes?: Json | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          preferences?: Json;
          created_at?: string;
          updated_at?: string | null;
          changes?: Json | null;
        };
        Relationships: [];
      };
      /**
       * The link between users and roles. Having no id, an assignment is removed by filtering on
       * both user_id and role_id.
       */
      app_user_roles: {
        Row: {
          user_id: string;
          role_id: string;
          created_at: string;
        };
        Insert: {
          user_id: string;
          role_id: string;
          created_at?: string;
        };
        Update: {
          user_id?: string;
          role_id?: string;
          created_at?: string;
        };
        /**
         * Two different targets, so app_roles and app_users can each be embedded without naming a
         * key. A user's role names are read in one query by going from here to app_roles.
         */
        Relationships: [
          {
            foreignKeyName: 'app_user_roles_role_id_fkey';
            columns: ["role_id"];
            isOneToOne: false;
            referencedRelation: 'app_roles';
            referencedColumns: ["id"];
          },
          {
            foreignKeyName: 'app_user_roles_user_id_fkey';
            columns: ["user_id"];
            isOneToOne: false;
            referencedRelation: 'app_users';
            referencedColumns: ["id"];
          },
        ];
      };
      /**
       * Keeps one-time-code state apart from app_users, so selecting a user's profile does not
       * bring the secret along. The enable_totp, disable_totp and verify_totp_challenge functions
       * take the code as an argument.
       */
      app_user_totp: {
        Row: {
          user_id: string;
          secret: string;
          last_step: number;
          created_at: string;
        };
        Insert: {
          user_id: string;
          secret: string;
          /**
           * Required, with no default to fall back on, so an insert has to state a starting value.
           * In time-based codes a step is a numbered time window, which makes it a number and not
           * a timestamp.
           */
          last_step: number;
          created_at?: string;
        };
        Update: {
          user_id?: string;
          secret?: string;
          last_step?: number;
          created_at?: string;
        };
        Relationships: [];
      };
      /**
       * The profile record that invites, announcements, audit logs, legal documents, memberships,
       * role assignments and support records refer to. Email, name and username may all be null,
       * so display code needs a last fallback such as the id.
       */
      app_users: {
        Row: {
          id: string;
          email: string | null;
          full_name: string | null;
          username: string | null;
          username_last_changed_at: string | null;
          avatar_url: string | null;
          /**
           * Not nullable, so it can be tested directly. Nothing in the other tables repeats it:
           * code that has only a user_id must load this row to know the flag.
           */
          is_suspended: boolean;
          /**
           * A number that is never null, beside acceptance times that can be. The types allow a
           * version without a time, so each should be checked for its own purpose.
           */
          accepted_terms_version: number;
          accepted_terms_at: string | null;
          accepted_privacy_at: string | null;
          created_at: string;
        };
        Insert: {
          /**
           * The id is required since the column has no default. The caller has to bring an
           * existing identifier, and a failed insert cannot be cured by leaving it out.
           */
          id: string;
          email?: string | null;
          full_name?: string | null;
          username?: string | null;
          username_last_changed_at?: string | null;
          avatar_url?: string | null;
          is_suspended?: boolean;
          accepted_terms_version?: number;
          accepted_terms_at?: string | null;
          accepted_privacy_at?: string | null;
          created_at?: string;
        };
        Update: {
          id?: string;
          email?: string | null;
          full_name?: string | null;
          username?: string | null;
          username_last_changed_at?: string | null;
          avatar_url?: string | null;
          is_suspended?: boolean;
          accepted_terms_version?: number;
          accepted_terms_at?: string | null;
          accepted_privacy_at?: string | null;
          created_at?: string;
        };
        Relationships: [];
      };
      /**
       * An event belongs to a calendar and to a user, both required. Date and times are nullable,
       * so the types allow an event with no date at all; code that places events on a day has to
       * filter or handle those.
       */
      calendar_events: {
        Row: {
          id: string;
          user_id: string;
          calendar_id: string;
          title: string;
          description: string | null;
          location: string | null;
          timezone: string | null;
          color: string | null;
          icon: string | null;
          date: string | null;
          start_time: string | null;
          end_time: string | null;
          /**
           * Independent of start_time and end_time. Code should test this flag first, because an
           * event can be all-day and still hold times, or not be all-day and have none.
           */
          is_all_day: boolean;
          /**
           * The flag does not guarantee a rule: recurrence_frequency can be null while this is
           * true. Expansion code has to check both, and also handle a null recurrence_until, which
           * gives no end date to stop at.
           */
          is_recurring: boolean;
          recurrence_frequency: string | null;
          recurrence_until: string | null;
          /**
           * Null, an empty array and a filled array are all possible. When excluding one more
           * occurrence, start from an empty list if it is null and write the complete array back,
           * as an update overwrites the column.
           */
          recurrence_exceptions: string[] | null;
          notification_minutes: number | null;
          created_at: string;
          updated_at: string | null;
          instead_of: Json | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          calendar_id: string;
          title: string;
          description?: string | null;
          location?: string | null;
          timezone?: string | null;
          color?: string | null;
          icon?: string | null;
          date?: string | null;
          start_time?: string | null;
          end_time?: string | null;
          is_all_day?: boolean;
          is_recurring?: boolean;
          recurrence_frequency?: string | null;
          recurrence_until?: string | null;
          recurrence_exceptions?: string[] | null;
          notification_minutes?: number | null;
          created_at?: string;
          updated_at?: string | null;
          instead_of?: Json | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          calendar_id?: string;
          title?: string;
          description?: string | null;
          location?: string | null;
          timezone?: string | null;
          color?: string | null;
          icon?: string | null;
          date?: string | null;
          start_time?: string | null;
          end_time?: string | null;
          is_all_day?: boolean;
          is_recurring?: boolean;
          recurrence_frequency?: string | null;
          recurrence_until?: string | null;
          recurrence_exceptions?: string[] | null;
          notification_minutes?: number | null;
          created_at?: string;
          updated_at?: string | null;
          instead_of?: Json | null;
        };
        /**
         * The composite key forces the event's owner to equal the calendar's owner. Moving an
         * event by changing calendar_id alone works only towards another calendar of the same
         * user.
         */
        Relationships: [
          {
            foreignKeyName: 'calendar_events_calendar_id_user_id_fkey';
            columns: ["calendar_id","user_id"];
            isOneToOne: false;
            referencedRelation: 'calendars';
            referencedColumns: ["id","user_id"];
          },
        ];
      };
      /**
       * Stores a dated value against a calendar. The value is nullable, so a record that carries
       * only notes is valid and should not be summed as if it were zero.
       */
      calendar_tracking_logs: {
        Row: {
          id: string;
          user_id: string;
          calendar_id: string;
          date: string;
          value: number | null;
          notes: string | null;
          created_at: string;
          updated_at: string | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          calendar_id: string;
          date: string;
          value?: number | null;
          notes?: string | null;
          created_at?: string;
          updated_at?: string | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          calendar_id?: string;
          date?: string;
          value?: number | null;
          notes?: string | null;
          created_at?: string;
          updated_at?: string | null;
        };
        /**
         * Both events and tracking logs point to calendars by the same pair of columns. Deleting
         * or re-owning a calendar therefore has to take both child tables into account.
         */
        Relationships: [
          {
            foreignKeyName: 'calendar_tracking_logs_calendar_id_user_id_fkey';
            columns: ["calendar_id","user_id"];
            isOneToOne: false;
            referencedRelation: 'calendars';
            referencedColumns: ["id","user_id"];
          },
        ];
      };
      /**
       * Needs a user and a name; type and is_default have database defaults. It must exist before
       * events or tracking logs can be added to it.
       */
      calendars: {
        Row: {
          id: string;
          user_id: string;
          name: string;
          color: string | null;
          type: string;
          /**
           * Nothing in the type limits a user to a single default calendar. Code that picks the
           * default should not rely on the compiler for that, and switching it means clearing the
           * old flag as well as setting the new one.
           */
          is_default: boolean;
          created_at: string;
          updated_at: string | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          name: string;
          color?: string | null;
          type?: string;
          is_default?: boolean;
          created_at?: string;
          updated_at?: string | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          name?: string;
          color?: string | null;
          type?: string;
          is_default?: boolean;
          created_at?: string;
          updated_at?: string | null;
        };
        Relationships: [];
      };
      /**
       * Holds a project and its tasks as two JSON values in one row. As no foreign key is listed,
       * a row here does not depend on the matching records in dev_projects or dev_project_tasks
       * still being there.
       */
      dev_project_bin: {
        Row: {
          id: string;
          user_id: string;
          project: Json;
          tasks: Json;
          deleted_at: string;
        };
        Insert: {
          /**
           * Required, so the caller decides the id. The other contents are required too, and
           * deleted_at alone is filled in by the database.
           */
          id: string;
          user_id: string;
          project: Json;
          tasks: Json;
          deleted_at?: string;
        };
        Update: {
          id?: string;
          user_id?: string;
          project?: Json;
          tasks?: Json;
          deleted_at?: string;
        };
        Relationships: [];
      };
      /**
       * One record per stretch of minutes, tied to a task. Several records may belong to one task,
       * so entries of 25 and 15 minutes have to be added to get 40.
       */
      dev_project_minutes: {
        Row: {
          id: string;
          user_id: string;
          task_id: string;
          minutes: number;
          created_at: string;
        };
        Insert: {
          id?: string;
          user_id: string;
          task_id: string;
          minutes: number;
          created_at?: string;
        };
        Update: {
          id?: string;
          user_id?: string;
          task_id?: string;
          minutes?: number;
          created_at?: string;
        };
        /**
         * The owner travels down the whole chain: minutes match their task's user_id and tasks
         * match their project's, so all three levels have the same owner.
         */
        Relationships: [
          {
            foreignKeyName: 'dev_project_minutes_task_id_user_id_fkey';
            columns: ["task_id","user_id"];
            isOneToOne: false;
            referencedRelation: 'dev_project_tasks';
            referencedColumns: ["id","user_id"];
          },
        ];
      };
      /**
       * Only the user and project are required, so a task can be created before it has any
       * wording. The minutes records hang from this table.
       */
      dev_project_tasks: {
        Row: {
          id: string;
          user_id: string;
          project_id: string;
          /**
           * Title and text are both nullable, so neither can be counted on for display. Code that
           * shows a task needs to try both and then cope with an empty result.
           */
          title: string | null;
          text: string | null;
          completed: boolean;
          stage: string | null;
          priority: string | null;
          estimated_minutes: number | null;
          /**
           * A stored figure on the task, separate from the dev_project_minutes records. The types
           * do not link the two, so writing one is no evidence that the other has changed.
           */
          spent_minutes: number | null;
          due_date: string | null;
          /**
           * Never null, with a default. Rows inserted without a position all receive that default,
           * so their order among themselves is undefined unless the query adds a second sort
           * column.
           */
          position: number;
          created_at: string;
          updated_at: string | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          project_id: string;
          title?: string | null;
          text?: string | null;
          completed?: boolean;
          stage?: string | null;
          priority?: string | null;
          estimated_minutes?: number | null;
          spent_minutes?: number | null;
          due_date?: string | null;
          position?: number;
          created_at?: string;
          updated_at?: string | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          project_id?: string;
          title?: string | null;
          text?: string | null;
          completed?: boolean;
          stage?: string | null;
          priority?: string | null;
          estimated_minutes?: number | null;
          spent_minutes?: number | null;
          due_date?: string | null;
          position?: number;
          created_at?: string;
          updated_at?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'dev_project_tasks_project_id_user_id_fkey';
            columns: ["project_id","user_id"];
            isOneToOne: false;
            referencedRelation: 'dev_projects';
            referencedColumns: ["id","user_id"];
          },
        ];
      };
      /**
       * The parent of dev_project_tasks through id and user_id. A user and a title are enough to
       * create one, and most other columns may stay null.
       */
      dev_projects: {
        Row: {
          id: string;
          user_id: string;
          title: string;
          description: string | null;
          status: string | null;
          category: string | null;
          /**
           * Nullable, unlike the tags on journal entries, which are always an array. Shared tag
           * code has to turn null into an empty list before iterating.
           */
          tags: string[] | null;
          theme: string | null;
          priority: string | null;
          due_date: string | null;
          target_milestone: string | null;
          created_at: string;
          updated_at: string | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          title: string;
          description?: string | null;
          status?: string | null;
          category?: string | null;
          tags?: string[] | null;
          theme?: string | null;
          priority?: string | null;
          due_date?: string | null;
          target_milestone?: string | null;
          created_at?: string;
          updated_at?: string | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          title?: string;
          description?: string | null;
          status?: string | null;
          category?: string | null;
          tags?: string[] | null;
          theme?: string | null;
          priority?: string | null;
          due_date?: string | null;
          target_milestone?: string | null;
          created_at?: string;
          updated_at?: string | null;
        };
        Relationships: [];
      };
      /**
       * Transactions, recurring transactions and transfers all point here by id and user_id.
       * Amounts in those tables have no currency column, so the account's currency is what gives
       * them a unit.
       */
      finance_accounts: {
        Row: {
          id: string;
          user_id: string;
          name: string;
          type: string;
          currency: string;
          /**
           * A JavaScript number, hence a binary floating-point value once loaded. Adding decimals
           * can leave a remainder, as 0.1 + 0.2 gives 0.30000000000000004, so round before
           * comparing a sum with this figure.
           */
          balance: number;
          color: string | null;
          /**
           * Never null, unlike savings_goal_name beside it. Absence of a budget therefore cannot
           * be expressed as null and has to be a number the reading code recognises.
           */
          budget_limit: number;
          strict_limit: boolean;
          savings_goal: number;
          savings_goal_name: string | null;
          /**
           * Archived and active are two flags, so four combinations are possible. Setting one does
           * not change the other, and a filter on one alone may still return accounts that the
           * other would exclude.
           */
          is_archived: boolean;
          is_active: boolean;
          created_at: string;
          updated_at: string | null;
          /**
           * Not nullable, but its inner shape is unknown to the compiler. Read it as untyped data
           * and check it before looking up any rate.
           */
          former_rates: Json;
          entered_in: string | null;
        };
        /**
         * Of all these keys, user_id and name are the mandatory ones. The object { user_id, name }
         * compiles, and the database then supplies type, currency, balance, limits and flags from
         * its defaults.
         */
        Insert: {
          id?: string;
          user_id: string;
          name: string;
          type?: string;
          currency?: string;
          balance?: number;
          color?: string | null;
          budget_limit?: number;
          strict_limit?: boolean;
          savings_goal?: number;
          savings_goal_name?: string | null;
          is_archived?: boolean;
          is_active?: boolean;
          created_at?: string;
          updated_at?: string | null;
          former_rates?: Json;
          entered_in?: string | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          name?: string;
          type?: string;
          currency?: string;
          balance?: number;
          color?: string | null;
          budget_limit?: number;
          strict_limit?: boolean;
          savings_goal?: number;
          savings_goal_name?: string | null;
          is_archived?: boolean;
          is_active?: boolean;
          created_at?: string;
          updated_at?: string | null;
          former_rates?: Json;
          entered_in?: string | null;
        };
        Relationships: [];
      };
      /**
       * Transactions carry a category_id, but their Relationships list has no entry for this
       * table. A typed select cannot embed the category, so names and icons are joined in code by
       * id.
       */
      finance_categories: {
        Row: {
          id: string;
          user_id: string;
          name: string;
          type: string;
          icon: string | null;
          color: string | null;
          is_default: boolean;
          created_at: string;
        };
        Insert: {
          id?: string;
          user_id: string;
          name: string;
          type?: string;
          icon?: string | null;
          color?: string | null;
          is_default?: boolean;
          created_at?: string;
        };
        Update: {
          id?: string;
          user_id?: string;
          name?: string;
          type?: string;
          icon?: string | null;
          color?: string | null;
          is_default?: boolean;
          created_at?: string;
        };
        Relationships: [];
      };
      /**
       * Describes a file attached to a transaction. The record holds a path, a name and optional
       * size and type, not the contents, so deleting the record and deleting the stored file are
       * two separate operations.
       */
      finance_receipts: {
        Row: {
          id: string;
          user_id: string;
          transaction_id: string;
          storage_path: string;
          file_name: string;
          mime_type: string | null;
          size_bytes: number | null;
          created_at: string;
          updated_at: string | null;
        };
        Insert: {
          id?: string;
          /**
           * The transaction, path and file name are all required, so the transaction must already
           * be saved and the path already decided when this record is written.
           */
          user_id: string;
          transaction_id: string;
          storage_path: string;
          file_name: string;
          mime_type?: string | null;
          size_bytes?: number | null;
          created_at?: string;
          updated_at?: string | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          transaction_id?: string;
          storage_path?: string;
          file_name?: string;
          mime_type?: string | null;
          size_bytes?: number | null;
          created_at?: string;
          updated_at?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'finance_receipts_transaction_id_user_id_fkey';
            columns: ["transaction_id","user_id"];
            isOneToOne: false;
            referencedRelation: 'finance_transactions';
            referencedColumns: ["id","user_id"];
          },
        ];
      };
      /**
       * A template with a schedule, kept apart from the entries in finance_transactions. It
       * repeats the account, category, amount, type and title that a transaction needs, so one can
       * be built from it by adding a date.
       */
      finance_recurring_transactions: {
        Row: {
          id: string;
          user_id: string;
          account_id: string;
          category_id: string | null;
          title: string;
          description: string | null;
          amount: number;
          type: string;
          frequency: string;
          /**
           * Works together with frequency as a multiplier and is never null. For example, a weekly
           * frequency with a count of 2 describes every second week; omitting it on insert takes
           * the database default.
           */
          interval_count: number;
          start_date: string;
          end_date: string | null;
          /**
           * Required on insert, although start_date is given as well, so the caller has to set the
           * first run explicitly. The similarly named next_execution_date is nullable and
           * optional, and the two are not interchangeable.
           */
          next_run_date: string;
          next_execution_date: string | null;
          is_active: boolean;
          reminder_days: number | null;
          created_at: string;
          updated_at: string | null;
          entered_in: string | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          account_id: string;
          category_id?: string | null;
          title: string;
          description?: string | null;
          amount: number;
          type: string;
          frequency: string;
          interval_count?: number;
          start_date: string;
          end_date?: string | null;
          next_run_date: string;
          next_execution_date?: string | null;
          is_active?: boolean;
          reminder_days?: number | null;
          created_at?: string;
          updated_at?: string | null;
          entered_in?: string | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          account_id?: string;
          category_id?: string | null;
          title?: string;
          description?: string | null;
          amount?: number;
          type?: string;
          frequency?: string;
          interval_count?: number;
          start_date?: string;
          end_date?: string | null;
          next_run_date?: string;
          next_execution_date?: string | null;
          is_active?: boolean;
          reminder_days?: number | null;
          created_at?: string;
          updated_at?: string | null;
          entered_in?: string | null;
        };
        /**
         * Lists the account alone. The category is a bare id for typed queries, so embedding works
         * for finance_accounts and a category has to be looked up separately.
         */
        Relationships: [
          {
            foreignKeyName: 'finance_recurring_transactions_account_id_user_id_fkey';
            columns: ["account_id","user_id"];
            isOneToOne: false;
            referencedRelation: 'finance_accounts';
            referencedColumns: ["id","user_id"];
          },
        ];
      };
      /**
       * The type and amount are both needed to interpret an entry: type is a separate string, and
       * the compiler does not restrict the sign of amount. Code that sums entries has to look at
       * both.
       */
      finance_transactions: {
        Row: {
          id: string;
          user_id: string;
          account_id: string;
          category_id: string | null;
          amount: number;
          type: string;
          title: string;
          description: string | null;
          date: string;
          /**
           * Null for an entry that is not tied to a transfer. Several transactions can name the
           * same transfer, so reports that count income and spending can use this column to
           * recognise money that only moved between accounts.
           */
          transfer_id: string | null;
          created_at: string;
          updated_at: string | null;
          entered_in: string | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          account_id: string;
          category_id?: string | null;
          /**
           * The required keys are the owner, account, amount, type, title and date. The account
           * must exist with the same owner; category and transfer can be absent.
           */
          amount: number;
          type: string;
          title: string;
          description?: string | null;
          date: string;
          transfer_id?: string | null;
          created_at?: string;
          updated_at?: string | null;
          entered_in?: string | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          account_id?: string;
          category_id?: string | null;
          amount?: number;
          type?: string;
          title?: string;
          description?: string | null;
          date?: string;
          transfer_id?: string | null;
          created_at?: string;
          updated_at?: string | null;
          entered_in?: string | null;
        };
        /**
         * Account and transfer are checked separately, each together with user_id. An entry cannot
         * mix one user's account with another user's transfer, as the single user_id has to
         * satisfy both keys.
         */
        Relationships: [
          {
            foreignKeyName: 'finance_transactions_account_id_user_id_fkey';
            columns: ["account_id","user_id"];
            isOneToOne: false;
            referencedRelation: 'finance_accounts';
            referencedColumns: ["id","user_id"];
          },
          {
            foreignKeyName: 'finance_transactions_transfer_id_user_id_fkey';
            columns: ["transfer_id","user_id"];
            isOneToOne: false;
            referencedRelation: 'finance_transfers';
            referencedColumns: ["id","user_id"];
          },
        ];
      };
      /**
       * One row names both sides of a movement, with a single amount and no currency or rate. The
       * transactions that belong to it point back through transfer_id, so the transfer has to be
       * inserted before them.
       */
      finance_transfers: {
        Row: {
          id: string;
          user_id: string;
          from_account_id: string;
          to_account_id: string;
          amount: number;
          date: string;
          note: string | null;
          created_at: string;
          updated_at: string | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          from_account_id: string;
          to_account_id: string;
          amount: number;
          date: string;
          note?: string | null;
          created_at?: string;
          updated_at?: string | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          from_account_id?: string;
          to_account_id?: string;
          amount?: number;
          date?: string;
          note?: string | null;
          created_at?: string;
          updated_at?: string | null;
        };
        /**
         * Both keys lead to finance_accounts, so an embed has to say which one is meant, for
         * example finance_accounts!finance_transfers_from_account_id_user_id_fkey. Giving each
         * embed an alias keeps the two accounts apart in the result.
         */
        Relationships: [
          {
            foreignKeyName: 'finance_transfers_from_account_id_user_id_fkey';
            columns: ["from_account_id","user_id"];
            isOneToOne: false;
            referencedRelation: 'finance_accounts';
            referencedColumns: ["id","user_id"];
          },
          {
            foreignKeyName: 'finance_transfers_to_account_id_user_id_fkey';
            columns: ["to_account_id","user_id"];
            isOneToOne: false;
            referencedRelation: 'finance_accounts';
            referencedColumns: ["id","user_id"];
          },
        ];
      };
      /**
       * Holds the outcome for a user and a date, whereas the planned week is in
       * fitness_weekly_routines. There is no foreign key between them, so editing the routine does
       * not alter statuses already stored.
       */
      fitness_day_statuses: {
        Row: {
          id: string;
          user_id: string;
          date: string;
          status: string;
          progress: number;
          /**
           * Nullable JSON inside the status record, so logs are read and written as one value. Two
           * writers that each send their own copy overwrite each other, and the last one stays.
           */
          workout_logs: Json | null;
          created_at: string;
          updated_at: string | null;
          by_checklist: boolean;
          /**
           * An array of strings that may be null. Postgres foreign keys do not apply to the
           * elements of an array, so the entries are not checked against any table.
           */
          replaces: string[] | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          date: string;
          status: string;
          progress?: number;
          workout_logs?: Json | null;
          created_at?: string;
          updated_at?: string | null;
          by_checklist?: boolean;
          replaces?: string[] | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          date?: string;
          status?: string;
          progress?: number;
          workout_logs?: Json | null;
          created_at?: string;
          updated_at?: string | null;
          by_checklist?: boolean;
          replaces?: string[] | null;
        };
        Relationships: [];
      };
      /**
       * One exercise within one routine day. It has no user_id; the owner is reached through
       * routine_id in fitness_weekly_routines.
       */
      fitness_routine_exercises: {
        Row: {
          id: string;
          routine_id: string;
          position: number;
          /**
           * Nullable, while name is required. Display code can always use name, and a lookup by
           * exercise_id must accept that there may be nothing to look up.
           */
          exercise_id: string | null;
          name: string;
          sets: number;
          reps: number;
          rest_seconds: number;
          created_at: string;
          updated_at: string | null;
          entry_id: string | null;
        };
        Insert: {
          id?: string;
          routine_id: string;
          /**
           * Required here, although recipe steps and targets let their position default. The
           * caller has to number the exercises, and inserting one in the middle means renumbering
           * those that follow: placing a new one at 2 turns the old 2 and 3 into 3 and 4.
           */
          position: number;
          exercise_id?: string | null;
          name: string;
          sets?: number;
          reps?: number;
          rest_seconds?: number;
          created_at?: string;
          updated_at?: string | null;
          entry_id?: string | null;
        };
        Update: {
          id?: string;
          routine_id?: string;
          position?: number;
          exercise_id?: string | null;
          name?: string;
          sets?: number;
          reps?: number;
          rest_seconds?: number;
          created_at?: string;
          updated_at?: string | null;
          entry_id?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'fitness_routine_exercises_routine_id_fkey';
            columns: ["routine_id"];
            isOneToOne: false;
            referencedRelation: 'fitness_weekly_routines';
            referencedColumns: ["id"];
          },
        ];
      };
      /**
       * Completion is a nullable flag here, so test for true explicitly. Treating everything that
       * is not true as open covers both false and null.
       */
      fitness_targets: {
        Row: {
          id: string;
          user_id: string;
          title: string;
          subtitle: string | null;
          position: number;
          completed: boolean | null;
          created_at: string;
          updated_at: string | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          title: string;
          subtitle?: string | null;
          position?: number;
          completed?: boolean | null;
          created_at?: string;
          updated_at?: string | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          title?: string;
          subtitle?: string | null;
          position?: number;
          completed?: boolean | null;
          created_at?: string;
          updated_at?: string | null;
        };
        Relationships: [];
      };
      /**
       * One row for a day of the week, with the exercises kept in fitness_routine_exercises. The
       * fitness_routines view exposes the same id, user and day with the exercises gathered into
       * JSON, which suits reading; changes go to the tables.
       */
      fitness_weekly_routines: {
        Row: {
          id: string;
          user_id: string;
          day_of_week: number;
          /**
           * Separate from the exercise rows, so a rest day is not proved by an empty list, and a
           * day with exercises may still be marked as rest. Readers should check the flag first.
           */
          is_rest: boolean;
          created_at: string;
          updated_at: string | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          day_of_week: number;
          is_rest?: boolean;
          created_at?: string;
          updated_at?: string | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          day_of_week?: number;
          is_rest?: boolean;
          created_at?: string;
          updated_at?: string | null;
        };
        Relationships: [];
      };
      /**
       * The unit is part of the column name, so a value entered in pounds has to be converted
       * before it is stored: 154 lb is about 69.85 kg. Both the date and the weight are required.
       */
      fitness_weight_logs: {
        Row: {
          id: string;
          user_id: string;
          date: string;
          weight_kg: number;
          created_at: string;
        };
        Insert: {
          id?: string;
          user_id: string;
          date: string;
          weight_kg: number;
          created_at?: string;
        };
        Update: {
          id?: string;
          user_id?: string;
          date?: string;
          weight_kg?: number;
          created_at?: string;
        };
        Relationships: [];
      };
      /**
       * A private recipe's ingredient, owned through recipe_id. The published counterpart uses
       * order_index and an extra unit column, so a record cannot be moved between the two tables
       * without renaming fields.
       */
      recipe_ingredients: {
        Row: {
          id: string;
          recipe_id: string;
          position: number;
          name: string;
          /**
           * Text, not a number, so entries such as a pinch can be stored. Scaling a recipe means
           * parsing it, and a value that does not parse has to be shown unchanged.
           */
          amount: string;
          created_at: string;
          updated_at: string | null;
        };
        Insert: {
          id?: string;
          recipe_id: string;
          /**
           * In a bulk insert, supabase-js by default sends null for a key that some of the rows
           * lack, instead of using the column default. As position cannot be null, either set it
           * on all rows of the batch or on none.
           */
          position?: number;
          name: string;
          amount?: string;
          created_at?: string;
          updated_at?: string | null;
        };
        Update: {
          id?: string;
          recipe_id?: string;
          position?: number;
          name?: string;
          amount?: string;
          created_at?: string;
          updated_at?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'recipe_ingredients_recipe_id_fkey';
            columns: ["recipe_id"];
            isOneToOne: false;
            referencedRelation: 'recipes';
            referencedColumns: ["id"];
          },
        ];
      };
      /**
       * A slot is described by week_start, day_of_week and meal_type together. A calendar date has
       * to be worked out from the first two, so both must use the same idea of which day begins
       * the week.
       */
      recipe_meal_plans: {
        Row: {
          id: string;
          user_id: string;
          week_start: string;
          day_of_week: number;
          meal_type: string;
          /**
           * Nullable, so a slot can exist with no recipe in it. It is also nullable in the select
           * result, which makes an empty slot a normal case and not an error.
           */
          recipe_id: string | null;
          is_completed: boolean;
          /**
           * Written separately from is_completed. When a meal is unticked, the time has to be sent
           * as null in the same update, because leaving the key out keeps the old time.
           */
          completed_at: string | null;
          created_at: string;
          updated_at: string | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          week_start: string;
          day_of_week: number;
          meal_type: string;
          recipe_id?: string | null;
          is_completed?: boolean;
          completed_at?: string | null;
          created_at?: string;
          updated_at?: string | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          week_start?: string;
          day_of_week?: number;
          meal_type?: string;
          recipe_id?: string | null;
          is_completed?: boolean;
          completed_at?: string | null;
          created_at?: string;
          updated_at?: string | null;
        };
        /**
         * No foreign key is listed, yet a slot can still embed its recipe: the recipes entry under
         * Functions takes a row of this table and declares the link. Removing that function would
         * break typed queries that embed recipes here.
         */
        Relationships: [];
      };
      /**
       * The public copy's ingredients, attached by public_recipe_id. Sorting uses order_index,
       * which has no default and must be given for each ingredient.
       */
      recipe_publication_ingredients: {
        Row: {
          id: string;
          public_recipe_id: string;
          order_index: number;
          name: string;
          amount: string;
          /**
           * Published ingredients may carry a unit in its own column, while a private ingredient
           * has just the amount text. Code that prints both kinds should add the unit only when it
           * is not null.
           */
          unit: string | null;
        };
        Insert: {
          id?: string;
          public_recipe_id: string;
          order_index: number;
          name: string;
          amount?: string;
          unit?: string | null;
        };
        Update: {
          id?: string;
          public_recipe_id?: string;
          order_index?: number;
          name?: string;
          amount?: string;
          unit?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'recipe_publication_ingredients_public_recipe_id_fkey';
            columns: ["public_recipe_id"];
            isOneToOne: false;
            referencedRelation: 'recipe_publications';
            referencedColumns: ["id"];
          },
        ];
      };
      /**
       * One record links a user to a publication. To undo a like, filter on both user_id and
       * public_recipe_id, since filtering on the publication alone addresses everyone's likes.
       */
      recipe_publication_likes: {
        Row: {
          id: string;
          user_id: string;
          public_recipe_id: string;
          created_at: string;
        };
        Insert: {
          id?: string;
          user_id: string;
          public_recipe_id: string;
          created_at?: string;
        };
        Update: {
          id?: string;
          user_id?: string;
          public_recipe_id?: string;
          created_at?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'recipe_publication_likes_public_recipe_id_fkey';
            columns: ["public_recipe_id"];
            isOneToOne: false;
            referencedRelation: 'recipe_publications';
            referencedColumns: ["id"];
          },
        ];
      };
      /**
       * Moderation texts live apart from recipe_publications, so a select on the publication does
       * not include them unless this table is embedded.
       */
      recipe_publication_notes: {
        Row: {
          id: string;
          notes: string | null;
          rejection_reason: string | null;
          admin_feedback: string | null;
        };
        Insert: {
          /**
           * The caller must pass the publication's own id, because this column is also the foreign
           * key. No new id is generated, and the publication has to exist first.
           */
          id: string;
          notes?: string | null;
          rejection_reason?: string | null;
          admin_feedback?: string | null;
        };
        Update: {
          id?: string;
          notes?: string | null;
          rejection_reason?: string | null;
          admin_feedback?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'recipe_publication_notes_id_fkey';
            columns: ["id"];
            /**
             * True because the id is shared: a publication has at most one notes record. An embed
             * from the publication is therefore typed as one object or null, where the tags, steps
             * and ingredients come back as arrays.
             */
            isOneToOne: true;
            referencedRelation: 'recipe_publications';
            referencedColumns: ["id"];
          },
        ];
      };
      /**
       * A report stays in place after it has been dealt with: resolved_at is null until then.
       * Listing open reports means filtering with an is-null test, because an equals comparison
       * with null matches no rows.
       */
      recipe_publication_reports: {
        Row: {
          id: string;
          user_id: string;
          public_recipe_id: string;
          reason: string;
          created_at: string;
          resolved_at: string | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          public_recipe_id: string;
          reason: string;
          created_at?: string;
          resolved_at?: string | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          public_recipe_id?: string;
          reason?: string;
          created_at?: string;
          resolved_at?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'recipe_publication_reports_public_recipe_id_fkey';
            columns: ["public_recipe_id"];
            isOneToOne: false;
            referencedRelation: 'recipe_publications';
            referencedColumns: ["id"];
          },
        ];
      };
      /**
       * Uses step_number and instruction, where private recipe steps use position and text. Both
       * fields are required, so code that builds these rows has to supply the numbering itself.
       */
      recipe_publication_steps: {
        Row: {
          id: string;
          public_recipe_id: string;
          step_number: number;
          instruction: string;
        };
        Insert: {
          id?: string;
          public_recipe_id: string;
          step_number: number;
          instruction: string;
        };
        Update: {
          id?: string;
          public_recipe_id?: string;
          step_number?: number;
          instruction?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'recipe_publication_steps_public_recipe_id_fkey';
            columns: ["public_recipe_id"];
            isOneToOne: false;
            referencedRelation: 'recipe_publications';
            referencedColumns: ["id"];
          },
        ];
      };
      /**
       * One row per tag, so several tags on a publication are several rows. Finding publications
       * by tag is a filter on this table, with no need to search inside an array.
       */
      recipe_publication_tags: {
        Row: {
          id: string;
          public_recipe_id: string;
          tag: string;
        };
        Insert: {
          id?: string;
          public_recipe_id: string;
          tag: string;
        };
        Update: {
          id?: string;
          public_recipe_id?: string;
          tag?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'recipe_publication_tags_public_recipe_id_fkey';
            columns: ["public_recipe_id"];
            isOneToOne: false;
            referencedRelation: 'recipe_publications';
            referencedColumns: ["id"];
          },
        ];
      };
      /**
       * The public form of a recipe. It has its own id, and its ingredients, steps, tags and notes
       * have tables of their own, so a later edit to the private recipe is a write to different
       * rows.
       */
      recipe_publications: {
        Row: {
          id: string;
          author_id: string;
          /**
           * Copied onto the publication as text and never null. It can be shown without loading
           * the author's profile, but it does not change by itself when the profile name does.
           */
          author_name: string;
          title: string;
          description: string | null;
          category: string;
          prep_time: string | null;
          difficulty: string | null;
          servings: number;
          /**
           * Null means no figure was given, which is not the same as 0. When totals are added up
           * over several recipes, a missing figure makes the total a lower bound.
           */
          calories_kcal: number | null;
          protein_g: number | null;
          carbs_g: number | null;
          video_url: string | null;
          image_path: string | null;
          status: string;
          /**
           * The three counters are stored numbers that sit beside the like and report records.
           * Reading them avoids counting rows, but the types give no promise that they match at
           * any given moment, so reload them after a change instead of guessing the new value.
           */
          likes_count: number;
          saved_count: number;
          reports_count: number;
          created_at: string;
        };
        Insert: {
          id?: string;
          author_id: string;
          author_name?: string;
          title: string;
          description?: string | null;
          category?: string;
          prep_time?: string | null;
          difficulty?: string | null;
          servings?: number;
          calories_kcal?: number | null;
          protein_g?: number | null;
          carbs_g?: number | null;
          video_url?: string | null;
          image_path?: string | null;
          status?: string;
          likes_count?: number;
          saved_count?: number;
          reports_count?: number;
          created_at?: string;
        };
        Update: {
          id?: string;
          author_id?: string;
          author_name?: string;
          title?: string;
          description?: string | null;
          category?: string;
          prep_time?: string | null;
          difficulty?: string | null;
          servings?: number;
          calories_kcal?: number | null;
          protein_g?: number | null;
          carbs_g?: number | null;
          video_url?: string | null;
          image_path?: string | null;
          status?: string;
          likes_count?: number;
          saved_count?: number;
          reports_count?: number;
          created_at?: string;
        };
        Relationships: [];
      };
      /**
       * Steps of a private recipe, read in order of position. The column has a default, so a step
       * inserted without one does not automatically land at the end.
       */
      recipe_steps: {
        Row: {
          id: string;
          recipe_id: string;
          position: number;
          text: string;
          created_at: string;
          updated_at: string | null;
        };
        Insert: {
          id?: string;
          recipe_id: string;
          position?: number;
          text: string;
          created_at?: string;
          updated_at?: string | null;
        };
        Update: {
          id?: string;
          recipe_id?: string;
          position?: number;
          text?: string;
          created_at?: string;
          updated_at?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'recipe_steps_recipe_id_fkey';
            columns: ["recipe_id"];
            isOneToOne: false;
            referencedRelation: 'recipes';
            referencedColumns: ["id"];
          },
        ];
      };
      /**
       * Tags are rows here, while dev_projects and journal entries keep theirs in an array column.
       * Removing one tag is a delete of one record and leaves the others untouched.
       */
      recipe_tags: {
        Row: {
          id: string;
          recipe_id: string;
          tag: string;
          created_at: string;
          updated_at: string | null;
        };
        Insert: {
          id?: string;
          recipe_id: string;
          tag: string;
          created_at?: string;
          updated_at?: string | null;
        };
        Update: {
          id?: string;
          recipe_id?: string;
          tag?: string;
          created_at?: string;
          updated_at?: string | null;
        };
        Relationships: [
          {
            foreignKeyName: 'recipe_tags_recipe_id_fkey';
            columns: ["recipe_id"];
            isOneToOne: false;
            referencedRelation: 'recipes';
            referencedColumns: ["id"];
          },
        ];
      };
      /**
       * A private recipe. Ingredients, steps and tags reference it by id alone, so they take their
       * owner from the user_id here, and a new recipe must be stored before its lists can be
       * added.
       */
      recipes: {
        Row: {
          id: string;
          user_id: string;
          title: string;
          description: string | null;
          category: string;
          prep_time: string | null;
          difficulty: string | null;
          servings: number;
          calories_kcal: number | null;
          protein_g: number | null;
          carbs_g: number | null;
          notes: string | null;
          video_url: string | null;
          image_path: string | null;
          is_favorite: boolean;
          /**
           * Nullable and without a listed foreign key. It cannot be used for a typed embed, and
           * code that follows it has to cope with finding no publication.
           */
          source_public_id: string | null;
          created_at: string;
          updated_at: string | null;
          /**
           * JSON with no known shape for the compiler, and null is a normal value. The separate
           * ingredient, step and tag tables remain the typed way to read a recipe's lists.
           */
          new_lists: Json | null;
          /**
           * A string, so it suits a test for equality and not for order: compared as text, 10
           * comes before 9.
           */
          lists_version: string | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          title: string;
          description?: string | null;
          category?: string;
          prep_time?: string | null;
          difficulty?: string | null;
          servings?: number;
          calories_kcal?: number | null;
          protein_g?: number | null;
          carbs_g?: number | null;
          notes?: string | null;
          video_url?: string | null;
          image_path?: string | null;
          is_favorite?: boolean;
          source_public_id?: string | null;
          created_at?: string;
          updated_at?: string | null;
          new_lists?: Json | null;
          lists_version?: string | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          title?: string;
          description?: string | null;
          category?: string;
          prep_time?: string | null;
          difficulty?: string | null;
          servings?: number;
          calories_kcal?: number | null;
          protein_g?: number | null;
          carbs_g?: number | null;
          notes?: string | null;
          video_url?: string | null;
          image_path?: string | null;
          is_favorite?: boolean;
          source_public_id?: string | null;
          created_at?: string;
          updated_at?: string | null;
          new_lists?: Json | null;
          lists_version?: string | null;
        };
        Relationships: [];
      };
      /**
       * Consists of a user and an id, with no timestamp. The rows show that an entry exists but
       * cannot be sorted by age, and the id can be supplied or left to the default.
       */
      selfcare_clearings: {
        Row: {
          user_id: string;
          id: string;
        };
        Insert: {
          user_id: string;
          id?: string;
        };
        Update: {
          user_id?: string;
          id?: string;
        };
        Relationships: [];
      };
      /**
       * The per-day record for mood and sleep, with water kept in selfcare_water_logs. A screen
       * that shows a whole day has to read both and accept that one may exist without the other.
       */
      selfcare_daily_entries: {
        Row: {
          id: string;
          user_id: string;
          date: string;
          mood: string | null;
          /**
           * Null stands for no entry, so an average has to divide by the number of nights that
           * have a value: 8, null and 6 average 7, not 4.67.
           */
          sleep_hours: number | null;
          created_at: string;
          updated_at: string | null;
          /**
           * Always an array, empty at the least, so it can be searched without a null check. An
           * update sends the complete list, and any id missing from it is lost.
           */
          step_ids: string[];
        };
        Insert: {
          id?: string;
          user_id: string;
          date: string;
          mood?: string | null;
          sleep_hours?: number | null;
          created_at?: string;
          updated_at?: string | null;
          step_ids?: string[];
        };
        Update: {
          id?: string;
          user_id?: string;
          date?: string;
          mood?: string | null;
          sleep_hours?: number | null;
          created_at?: string;
          updated_at?: string | null;
          step_ids?: string[];
        };
        Relationships: [];
      };
      /**
       * One row per habit and date, with the result in completed. A day may have no row at all, so
       * a streak calculation has to treat a missing row as well as a false one as a break.
       */
      selfcare_habit_logs: {
        Row: {
          id: string;
          user_id: string;
          habit_id: string;
          date: string;
          completed: boolean;
          created_at: string;
        };
        Insert: {
          id?: string;
          user_id: string;
          habit_id: string;
          date: string;
          completed?: boolean;
          created_at?: string;
        };
        Update: {
          id?: string;
          user_id?: string;
          habit_id?: string;
          date?: string;
          completed?: boolean;
          created_at?: string;
        };
        /**
         * The habit and the log must have the same user_id. A log's habit is embedded as one
         * object, and a habit's logs come back as an array.
         */
        Relationships: [
          {
            foreignKeyName: 'selfcare_habit_logs_habit_id_user_id_fkey';
            columns: ["habit_id","user_id"];
            isOneToOne: false;
            referencedRelation: 'selfcare_habits';
            referencedColumns: ["id","user_id"];
          },
        ];
      };
      /**
       * Archiving sets a flag and leaves the row, which keeps the habit logs pointing at
       * something. Lists of current habits need to filter on is_archived themselves.
       */
      selfcare_habits: {
        Row: {
          id: string;
          user_id: string;
          title: string;
          category: string;
          icon: string | null;
          frequency: string | null;
          is_archived: boolean;
          position: number;
          created_at: string;
        };
        Insert: {
          id?: string;
          user_id: string;
          title: string;
          category?: string;
          icon?: string | null;
          frequency?: string | null;
          is_archived?: boolean;
          position?: number;
          created_at?: string;
        };
        Update: {
          id?: string;
          user_id?: string;
          title?: string;
          category?: string;
          icon?: string | null;
          frequency?: string | null;
          is_archived?: boolean;
          position?: number;
          created_at?: string;
        };
        Relationships: [];
      };
      /**
       * Mood and energy_level also occur here, apart from the mood in selfcare_daily_entries. The
       * two tables are not linked, so the same date can hold different moods and a reader has to
       * choose its source.
       */
      selfcare_journal_entries: {
        Row: {
          id: string;
          user_id: string;
          date: string;
          mood: string | null;
          energy_level: number | null;
          gratitude_text: string | null;
          reflection_text: string | null;
          /**
           * Never null, and the insert may omit it because the column has a default. That lets
           * code map over the tags directly, in contrast with the nullable tags on dev_projects.
           */
          tags: string[];
          created_at: string;
          updated_at: string | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          date: string;
          mood?: string | null;
          energy_level?: number | null;
          gratitude_text?: string | null;
          reflection_text?: string | null;
          tags?: string[];
          created_at?: string;
          updated_at?: string | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          date?: string;
          mood?: string | null;
          energy_level?: number | null;
          gratitude_text?: string | null;
          reflection_text?: string | null;
          tags?: string[];
          created_at?: string;
          updated_at?: string | null;
        };
        Relationships: [];
      };
      /**
       * The day is called meal_date here, while the other dated self-care tables call it date. A
       * generic query by day has to allow for this, as a filter on date would name a column that
       * does not exist.
       */
      selfcare_meals: {
        Row: {
          id: string;
          user_id: string;
          type: string;
          content: string;
          meal_date: string;
          created_at: string;
          updated_at: string | null;
        };
        Insert: {
          id?: string;
          user_id: string;
          type: string;
          content: string;
          meal_date: string;
          created_at?: string;
          updated_at?: string | null;
        };
        Update: {
          id?: string;
          user_id?: string;
          type?: string;
          content?: string;
          meal_date?: string;
          created_at?: string;
          updated_at?: string | null;
        };
        Relationships: [];
      };
      /**
       * Each record gives an amount for a named counter on a date. Several can share a date and
       * counter, so a total is a sum: amounts of 1, 1 and -1 for one counter add up to 1.
       */
      selfcare_steps: {
        Row: {
          id: string;
          user_id: string;
          date: string;
          counter: string;
          amount: number;
          created_at: string;
        };
        Insert: {
          id?: string;
          user_id: string;
          date: string;
          counter: string;
          amount: number;
          created_at?: string;
        };
        Update: {
          id?: string;
          user_id?: string;
          date?: string;
          counter?: string;
          amount?: number;
          created_at?: string;
        };
        Relationships: [];
      };
      /**
       * Keeps a running number of glasses for a date, never null. An update writes the new total
       * and not a difference: going from 3 to 4 sends glasses: 4, so a stale copy would overwrite
       * a newer count.
       */
      selfcare_water_logs: {
        Row: {
          id: string;
          user_id: string;
          date: string;
          glasses: number;
          created_at: string;
          updated_at: string | null;
          step_ids: string[];
        };
        Insert: {
          id?: string;
          user_id: string;
          date: string;
          glasses?: number;
          created_at?: string;
          updated_at?: string | null;
          step_ids?: string[];
        };
        Update: {
          id?: string;
          user_id?: string;
          date?: string;
          glasses?: number;
          created_at?: string;
          updated_at?: string | null;
          step_ids?: string[];
        };
        Relationships: [];
      };
      /**
       * A conversation with its contact data in the row itself. As user_id is nullable, a chat can
       * exist without an account, and replies then depend on contact_name and contact_email, which
       * may also be null.
       */
      support_chats: {
        Row: {
          id: string;
          user_id: string | null;
          subject: string;
          status: string;
          type: string | null;
          category: string | null;
          description: string | null;
          contact_name: string | null;
          contact_email: string | null;
          language: string | null;
          claimed_by: string | null;
          rating: number | null;
          rating_feedback: string | null;
          /**
           * Two counters, one for each side, both never null and starting from a default. Opening
           * a chat should reset only the counter of the side that is reading, or the other side
           * loses its unread mark.
           */
          unread_user_count: number;
          unread_admin_count: number;
          /**
           * A copy of message text kept on the chat, so a list of chats can be drawn without
           * loading the messages. It is null when there is nothing to show yet.
           */
          last_message_preview: string | null;
          created_at: string;
          updated_at: string;
        };
        Insert: {
          id?: string;
          user_id?: string | null;
          subject: string;
          status?: string;
          type?: string | null;
          category?: string | null;
          description?: string | null;
          contact_name?: string | null;
          contact_email?: string | null;
          language?: string | null;
          claimed_by?: string | null;
          rating?: number | null;
          rating_feedback?: string | null;
          unread_user_count?: number;
          unread_admin_count?: number;
          last_message_preview?: string | null;
          created_at?: string;
          updated_at?: string;
        };
        Update: {
          id?: string;
          user_id?: string | null;
          subject?: string;
          status?: string;
          type?: string | null;
          category?: string | null;
          description?: string | null;
          contact_name?: string | null;
          contact_email?: string | null;
          language?: string | null;
          claimed_by?: string | null;
          rating?: number | null;
          rating_feedback?: string | null;
          unread_user_count?: number;
          unread_admin_count?: number;
          last_message_preview?: string | null;
          created_at?: string;
          updated_at?: string;
        };
        /**
         * Both the requester and the person who claimed the chat are app_users records, so an
         * embed must name the key, as in app_users!support_chats_claimed_by_fkey. Either can be
         * null in the result.
         */
        Relationships: [
          {
            foreignKeyName: 'support_chats_claimed_by_fkey';
            columns: ["claimed_by"];
            isOneToOne: false;
            referencedRelation: 'app_users';
            referencedColumns: ["id"];
          },
          {
            foreignKeyName: 'support_chats_user_id_fkey';
            columns: ["user_id"];
            isOneToOne: false;
            referencedRelation: 'app_users';
            referencedColumns: ["id"];
          },
        ];
      };
      /**
       * A message belongs to a chat, and the chat must exist first. Only the chat and the text are
       * required; the sender may be unknown and is_staff falls back to a default.
       */
      support_messages: {
        Row: {
          id: string;
          chat_id: string;
          sender_id: string | null;
          /**
           * Says which side wrote the message without needing a sender. Since sender_id can be
           * null, the layout of a conversation should rest on this flag and not on comparing ids.
           */
          is_staff: boolean;
          message: string;
          created_at: string;
        };
        Insert: {
          id?: string;
          chat_id: string;
          sender_id?: string | null;
          is_staff?: boolean;
          message: string;
          created_at?: string;
        };
        Update: {
          id?: string;
          chat_id?: string;
          sender_id?: string | null;
          is_staff?: boolean;
          message?: string;
          created_at?: string;
        };
        Relationships: [
          {
            foreignKeyName: 'support_messages_chat_id_fkey';
            columns: ["chat_id"];
            isOneToOne: false;
            referencedRelation: 'support_chats';
            referencedColumns: ["id"];
          },
          {
            foreignKeyName: 'support_messages_sender_id_fkey';
            columns: ["sender_id"];
            isOneToOne: false;
            referencedRelation: 'app_users';
            referencedColumns: ["id"];
          },
        ];
      };
    };
    /**
     * Views offer just a Row and Relationships here. With no Insert or Update shape, a typed write
     * to one does not compile, so changes have to go to the underlying tables.
     */
    Views: {
      /**
       * A narrow profile with id, names and picture, leaving out the email, suspension flag and
       * acceptance fields found on app_users. Code that only needs to show a person can read this
       * instead of the full record.
       */
      app_user_cards: {
        Row: {
          /**
           * Nullable even though an id is never null in a table: Postgres does not record not-null
           * for view columns, so each column of a view is typed this way. Callers have to narrow
           * it before using it as a key.
           */
          id: string | null;
          full_name: string | null;
          username: string | null;
          avatar_url: string | null;
        };
        Relationships: [];
      };
      /**
       * Presents routine days together with their exercises in one read. It adds a name column
       * that fitness_weekly_routines does not have, so a row from here is not a valid insert for
       * that table.
       */
      fitness_routines: {
        Row: {
          id: string | null;
          user_id: string | null;
          day_of_week: number | null;
          name: string | null;
          /**
           * A JSON value, so the column types from fitness_routine_exercises are lost on the way.
           * The reader has to check that it is an array and validate the fields of each element.
           */
          exercises: Json | null;
        };
        Relationships: [];
      };
    };
    /**
     * Database functions called by name through rpc. Args are passed by parameter name, so
     * renaming an SQL parameter breaks callers. A question mark marks a parameter with a default,
     * never means that there are no parameters, and undefined as a return means there is no
     * result, which leaves the error as the only sign of failure.
     */
    Functions: {
      admin_is_email_confirmed: { Args: { target_user_id: string }; Returns: boolean };
      admin_update_user_email: { Args: { target_user_id: string; new_email: string }; Returns: undefined };
      change_admin_pin: { Args: { p_old_pin: string; p_new_pin: string }; Returns: Json };
      /**
       * The result type points back into Database itself, so it follows the app_changes table
       * without a second copy of its columns. The argument is a number of seconds, so five minutes
       * is passed as 300.
       */
      changes_elsewhere: { Args: { p_seconds: number }; Returns: Database['public']['Tables']['app_changes']['Row'][] };
      /**
       * Answers for the moment of the call. Another user can take the name before it is saved, so
       * the later write still has to handle a refusal.
       */
      check_username_availability: { Args: { p_username: string }; Returns: boolean };
      clear_selfcare_history: { Args: never; Returns: undefined };
      /**
       * Receives the old and the new scale but no grade ids, so a caller cannot limit it to one
       * grade. Run twice with the same pair, it is asked to convert from p_from again.
       */
      convert_academic_grades: { Args: { p_from: string; p_to: string }; Returns: undefined };
      /**
       * Names one account, the target currency and a rate. The old currency is not an argument,
       * and the rate comes from the caller, so the caller has to be sure of its direction: 100 at
       * a rate of 1.1 and 100 divided by 1.1 give 110 and about 90.91.
       */
      convert_account_currency: { Args: { p_account_id: string; p_new_currency: string; p_rate: number }; Returns: undefined };
      count_migrations: { Args: never; Returns: number };
      count_service_rows: { Args: never; Returns: Json };
      /**
       * Two parameters may be left out: the language and the ticket id. The id can thus be chosen
       * by the caller or left to the database, and the returned string has to be kept if later
       * calls need to name the ticket.
       */
      create_guest_ticket: { Args: { p_subject: string; p_category: string; p_contact_email: string; p_contact_name: string; p_description: string; p_guest_pin: string; p_language?: string; p_ticket_id?: string }; Returns: string };
      delete_expired_semester: { Args: { p_id: string }; Returns: boolean };
      delete_my_account: { Args: { p_user_id: string }; Returns: boolean };
      disable_totp: { Args: { p_code: string }; Returns: Json };
      draw_admin_pin: { Args: { p_user_id: string }; Returns: string };
      /**
       * Returns a set, so the result is an array even for one match, and an address with no
       * tickets gives an empty array. Each element carries the ticket together with its own pin.
       */
      draw_guest_pins: { Args: { p_contact_email: string }; Returns: { ticket_id: string; subject: string; contact_email: string; contact_name: string; language: string; pin: string }[] };
      /**
       * Takes the secret and a code in one call, so the caller must still hold the secret when the
       * user types the first code. It returns nothing, unlike disable_totp, whose JSON result has
       * to be inspected.
       */
      enable_totp: { Args: { p_secret: string; p_code: string }; Returns: undefined };
      ensure_default_categories: { Args: { p_user_id: string }; Returns: undefined };
      /**
       * The signature says string, but an SQL function does not declare whether its result can be
       * null. Treat a missing name as possible and check the value before using it.
       */
      get_email_by_username: { Args: { p_username: string }; Returns: string };
      get_guest_ticket_data: { Args: { p_ticket_id: string; p_pin: string }; Returns: Json };
      get_my_access: { Args: never; Returns: string };
      has_admin_pin: { Args: never; Returns: boolean };
      is_device_trusted: { Args: { p_token: string }; Returns: boolean };
      list_my_files: { Args: never; Returns: { bucket_id: string; name: string }[] };
      /**
       * Returns one element per session with is_current marking the caller's own. Function result
       * columns carry no nullability, so the location fields may be null at run time although they
       * are typed as plain values.
       */
      list_my_sessions: { Args: never; Returns: { id: string; user_agent: string; is_current: boolean; created_at: string; updated_at: string; ip_address: string; lat: number; lng: number; location_name: string }[] };
      lock_my_session: { Args: never; Returns: undefined };
      /**
       * Covers the action, target and details of app_audit_logs but has no parameter for the user.
       * Only the action is required; the other two can be omitted.
       */
      log_audit_action: { Args: { p_action: string; p_target_id?: string; p_details?: Json }; Returns: undefined };
      moderate_public_recipe: { Args: { p_public_id: string; p_action: string; p_feedback: string }; Returns: Json };
      publish_legal_documents: { Args: { p_value: string }; Returns: number };
      /**
       * Needs just the private recipe's id, so the caller does not send ingredients or steps and
       * should have saved them beforehand. The outcome is JSON and has to be narrowed before it is
       * read.
       */
      publish_recipe: { Args: { p_recipe_id: string }; Returns: Json };
      /**
       * A computed relationship: given a meal-plan row, it returns the matching recipes, which
       * lets a select on recipe_meal_plans embed recipes without a foreign key. SetofOptions names
       * both ends, and isOneToOne makes the embed a single object, although a direct call is typed
       * as an array.
       */
      recipes: { Args: { slot: Database['public']['Tables']['recipe_meal_plans']['Row'] }; Returns: Database['public']['Tables']['recipes']['Row'][]; SetofOptions: { from: 'recipe_meal_plans'; to: 'recipes'; isOneToOne: true; isSetofReturn: true } };
      /**
       * The sessions travel as one JSON argument, so the compiler does not check their fields
       * against academic_class_sessions. The boolean result has to be looked at: a call can
       * succeed without an error and still return false.
       */
      replace_class_sessions: { Args: { p_subject_id: string; p_sessions: Json; p_version?: string }; Returns: boolean };
      /**
       * Takes the days as one JSON value instead of separate writes to the routine and exercise
       * tables. The shape is unchecked at compile time, so a misspelled field shows up only when
       * the function runs.
       */
      replace_weekly_routine: { Args: { p_days: Json }; Returns: undefined };
      reset_finance_data: { Args: never; Returns: undefined };
      /**
       * Accounts and transactions are passed together in one call, which matters because a
       * transaction refers to its account. Both are untyped JSON, and the JSON result should be
       * examined before reporting success.
       */
      restore_finance_backup: { Args: { p_accounts: Json; p_transactions: Json }; Returns: Json };
      revoke_all_trusted_devices: { Args: never; Returns: undefined };
      revoke_my_session: { Args: { p_session_id: string }; Returns: boolean };
      revoke_other_sessions: { Args: never; Returns: number };
      /**
       * Identifies the guest by ticket and pin on each call, as no session or user id is passed.
       * The message id may be supplied by the caller or left out.
       */
      send_guest_message: { Args: { p_ticket_id: string; p_pin: string; p_message: string; p_message_id?: string }; Returns: Json };
      set_admin_pin: { Args: { p_pin: string }; Returns: undefined };
      store_admin_pin: { Args: { p_user_id: string; p_pin: string }; Returns: undefined };
      store_guest_pin: { Args: { p_ticket_id: string; p_pin: string }; Returns: undefined };
      totp_session_verified: { Args: never; Returns: boolean };
      /**
       * Both parameters are optional, so an empty object is a valid argument. The returned string
       * is the only thing the caller gets back, and is_device_trusted later expects a token as its
       * input.
       */
      trust_device: { Args: { p_device_name?: string; p_expires_days?: number }; Returns: string };
      verify_admin_pin: { Args: { p_pin: string }; Returns: Json };
      /**
       * Returns JSON where totp_session_verified returns a boolean. Testing the JSON value for
       * truthiness is not enough, because any object is truthy, including one that reports a
       * failure.
       */
      verify_totp_challenge: { Args: { p_user_id: string; p_code: string }; Returns: Json };
    };
    /**
     * Empty, so columns such as status, type and priority are typed as plain strings throughout. A
     * misspelled value compiles and can only be caught by the database or by a check in the
     * application.
     */
    Enums: {};
    CompositeTypes: {};
  };
};

/**
 * A private shorthand for the three helpers below. It covers tables and not views, so
 * app_user_cards and fitness_routines are not accepted as names.
 */
type Tables = Database['public']['Tables'];
/**
 * Gives the shape of a loaded record from a table name: Row<'finance_accounts'>['balance'] is
 * number. The constraint on Name turns an unknown table into a compile error, and a renamed table
 * surfaces wherever the old name is used.
 */
export type Row<Name extends keyof Tables> = Tables[Name]['Row'];
/**
 * Use this for payloads of new records. Row would be too strict there, since it demands columns
 * the database fills: Insert<'calendars'> accepts { user_id, name }, while Row<'calendars'> would
 * also require id, created_at and the rest.
 */
export type Insert<Name extends keyof Tables> = Tables[Name]['Insert'];
/**
 * Use this for patches. An empty object also satisfies it, so the type cannot show that a patch
 * contains a change, and it does not say which rows are affected; the filter on the query does
 * that.
 */
export type Update<Name extends keyof Tables> = Tables[Name]['Update'];
