/*
 * Edits the members of a project, which are kept as one string and not as a list. The string is
 * split into entries for the removable chips and joined again when one is removed; new names go
 * through `add`, whether they come from Enter, a suggested user or the custom entry. Both the
 * stored string and the text being typed belong to the parent, so this component holds no state of
 * its own.
 */
import { useUserSearch } from '@/core/auth/usernames';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { ignoreSecondPress } from '@/ui/ignoreSecondPress';
import { TextInput } from '@/ui/TextInput';
import { isHandle, joinMembers, splitMembers, withMembers } from '../rules/projects';
import { Section } from '../shared/Section';
import { Suggestion, Suggestions, UserSuggestion } from './Suggestions';

interface MembersFieldProps {
  members: string;
  onChange: (members: string) => void;
  /**
   * Text not yet added to `members`. It may hold several names separated by commas.
   */
  typed: string;
  onType: (typed: string) => void;
}

export function MembersField({ members, onChange, typed, onType }: MembersFieldProps) {
  const { t } = useTranslation();
  // The name being typed is the last one.
  const start = typed.lastIndexOf(',') + 1;
  const users = useUserSearch(typed.slice(start)).data ?? [];
  // Chips are removed by position, so one of two equal names can go while the other stays. Their
  // keys add the position of the next equal name to stay distinct: "a", "b", "a" give "a 2", "b
  // -1" and "a -1".
  const entries = splitMembers(members);
  const text = typed.trim();
  // Merges one or more names into the stored string and empties the input, which also hides the
  // suggestions.
  const add = (names: string) => {
    onChange(withMembers(members, names));
    onType('');
  };

  return (
    <Section
      framed
      icon="group"
      title={t('academic.membersLabel')}
      description={t('academic.membersHint')}
      counts={[entries.length, text.length]}
    >
      <div className="flex flex-wrap gap-2 empty:hidden">
        {entries.map((member, at) => (
          <button
            // A stored text may name a member twice.
            key={`${member} ${entries.indexOf(member, at + 1)}`}
            type="button"
            aria-label={t('academicPage.removeNamed', { name: member })}
            onClick={() => onChange(joinMembers(entries.toSpliced(at, 1)))}
            onClickCapture={ignoreSecondPress}
            className={`flex min-h-11 max-w-full items-center gap-1.5 rounded-full px-3 text-sm font-medium pointer-fine:min-h-9 ${isHandle(member) ? 'bg-primary/10 text-primary' : 'bg-surface-container-high'}`}
          >
            <Icon name={isHandle(member) ? 'person_add' : 'person'} size={18} />
            <span className="truncate">{member}</span>
            <Icon name="close" size={16} />
          </button>
        ))}
      </div>
      <TextInput
        autoComplete="off"
        aria-label={t('academic.membersLabel')}
        placeholder={t('academic.membersPlaceholder')}
        value={typed}
        onChange={(event) => onType(event.target.value)}
        onKeyDown={(event) => {
          if (event.key !== 'Enter') return;
          // Keeps Enter from its default action, such as submitting a form around the field.
          event.preventDefault();
          // Enter takes the text as typed, with all its names, and never the first suggestion.
          add(text);
        }}
      />
      {text && (
        <Suggestions>
          {users.map((user) => (
            <UserSuggestion
              key={user.id}
              user={user}
              // A handle made up from the full name could belong to somebody else.
              onPress={() =>
                add(
                  typed.slice(0, start) +
                    (user.username
                      ? `@${user.username}`
                      : (user.full_name ?? '').replaceAll('@', '')),
                )
              }
            />
          ))}
          <Suggestion onPress={() => add(text)}>
            <Icon name="add_circle" size={24} className="mx-1 text-primary" />
            <span className="min-w-0">
              {t('academicPage.project.customMember', { name: text })}
            </span>
          </Suggestion>
        </Suggestions>
      )}
    </Section>
  );
}
