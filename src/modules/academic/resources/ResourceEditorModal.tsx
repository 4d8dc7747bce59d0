/*
 * A sheet for creating a resource with a title, a subject, a link or a file, and notes. All inputs
 * write to one draft, from which the source and the final title are derived on each render. The
 * save button stays disabled until a subject, a title and a source are present. A successful save
 * shows a toast and closes the sheet; a failed one is reported by the button's error handler and
 * leaves the sheet open.
 */
import { randomUuid } from '@/core/ids';
import { showToast } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { OptionPicker } from '@/ui/OptionPicker';
import { SaveButton } from '@/ui/SaveButton';
import { Sheet, type SheetProps } from '@/ui/Sheet';
import { TextArea } from '@/ui/TextArea';
import { TextInput } from '@/ui/TextInput';
import { useDraft } from '@/ui/useDraft';
import { showUploadFailure } from '../data/notices';
import { useAddResource } from '../data/resources';
import type { Subject } from '../data/subjects';
import { ACCEPTED_FILES } from '../rules/resources';
import { SubjectChipPicker } from '../shared/SubjectChipPicker';
import { FileZone, type SourceKind, sourceOf, sourceOptions } from './fields';

/**
 * `subjectId` is the subject chosen at the start, and `subjects` are those offered in the picker.
 */
interface ResourceEditorProps extends SheetProps {
  subjectId: string | undefined;
  subjects: Subject[];
}

/**
 * Without a given subject the draft starts with an empty id, which matches no choice and keeps
 * saving disabled until one is picked.
 */
export function ResourceEditorModal({ subjectId = '', subjects, onClose }: ResourceEditorProps) {
  const { t } = useTranslation();
  const add = useAddResource();
  // The id belongs to the draft and not to the save, so pressing save again after a failure sends
  // the same id.
  const [draft, set] = useDraft(() => ({
    id: randomUuid(),
    title: '',
    subjectId,
    kind: 'link' as SourceKind,
    url: '',
    file: undefined as File | undefined,
    notes: '',
  }));
  // The address and the file are both kept while the user switches between them; only the side now
  // selected counts.
  const source = sourceOf(draft);
  // A file can supply the title: a blank title with "plan.pdf" chosen gives "plan.pdf". A link has
  // no such substitute and needs a typed title. Testing `source` and not `draft.file` keeps a file
  // left over from the other side out of it.
  const title = draft.title.trim() || (source instanceof File ? source.name : '');

  // The toast and the closing wait for the add to finish. A rejection skips both and reaches
  // `onError`, with the draft still on screen.
  const save = async () => {
    if (!source) return;
    const { id, notes } = draft;
    await add.mutateAsync({ id, title, subject_id: draft.subjectId, notes, source });
    showToast({ message: t('academic.resourceCreated') });
    onClose();
  };

  return (
    <Sheet title={t('academic.newResource')} onClose={onClose}>
      <TextInput
        label={t('academic.resourceName')}
        placeholder={t('academic.resourcePlaceholder')}
        value={draft.title}
        onChange={set('title')}
      />
      <SubjectChipPicker
        subjects={subjects}
        value={draft.subjectId}
        onChange={set('subjectId')}
        emptyHint={t('academic.noSubjectsForResource')}
      />
      <OptionPicker<SourceKind>
        variant="segments"
        label={t('academic.resourceType')}
        value={draft.kind}
        onChange={set('kind')}
        options={sourceOptions(t)}
      />
      {draft.kind === 'link' ? (
        <TextInput
          type="url"
          label={t('academic.linkUrl')}
          placeholder="https://..."
          value={draft.url}
          onChange={set('url')}
        />
      ) : (
        <FileZone accept={ACCEPTED_FILES} file={draft.file} onChoose={(file) => set({ file })} />
      )}
      <TextArea
        label={t('academic.quickNotes')}
        placeholder={t('academic.notesPlaceholder')}
        value={draft.notes}
        onChange={set('notes')}
      />
      <SaveButton
        disabled={!draft.subjectId || !title || !source}
        onPress={save}
        onError={(error) => showUploadFailure(t('academic.saveResourceError'), error)}
      >
        {t('academic.saveResource')}
      </SaveButton>
    </Sheet>
  );
}
