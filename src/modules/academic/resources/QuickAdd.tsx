/*
 * A compact form that adds a link or a file either to a subject's folder or, when `projectId` is
 * given, to a project as an attachment. The draft feeds `sourceOf`, which picks the address or the
 * file, and the title is worked out from the draft and the kind of place. Submitting goes through
 * `useRunOnce`, whose `isRunning` locks the text inputs and drives the button. After a successful
 * save the fields are emptied and the form stays ready for another entry.
 */
import { randomUuid } from '@/core/ids';
import { useTranslation } from '@/core/texts';
import { OptionPicker } from '@/ui/OptionPicker';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { paused } from '@/ui/paused';
import { TextInput } from '@/ui/TextInput';
import { useDraft } from '@/ui/useDraft';
import { useRunOnce } from '@/ui/useRunOnce';
import { showUploadFailure } from '../data/notices';
import { useAddResource } from '../data/resources';
import { ACCEPTED_FILES, type ResourceCategory } from '../rules/resources';
import { CATEGORY_CHIPS, FileZone, type SourceKind, sourceOf, sourceOptions } from './fields';

/**
 * The part of the draft that is renewed after each save. `kind` is left out on purpose of the
 * reset, so someone adding several files stays on the file side. The new id keeps the next
 * resource apart from the one just saved.
 */
const emptyFields = () => ({
  id: randomUuid(),
  title: '',
  url: '',
  file: undefined as File | undefined,
  category: 'others' as ResourceCategory,
});

interface QuickAddProps {
  subjectId: string | null;
  /** Makes the resource an attachment, which needs no title. */
  projectId?: string;
}

/** Adds a link or a file without leaving the sheet. */
export function QuickAdd({ subjectId, projectId }: QuickAddProps) {
  const { t } = useTranslation();
  const add = useAddResource();
  const [draft, set] = useDraft(() => ({ ...emptyFields(), kind: 'link' as SourceKind }));
  // Errors thrown by `save` arrive here, so `save` itself needs no catch.
  const { run, isRunning } = useRunOnce((error) =>
    showUploadFailure(t('academic.saveResourceError'), error),
  );

  const isLink = draft.kind === 'link';
  const source = sourceOf(draft);
  // Asks for the link side first, because a file chosen earlier stays in the draft after switching
  // to a link and must not lend its name to it.
  const standIn = (!isLink && draft.file?.name) || t('academicPage.project.attachment');
  // For an attachment with a blank title, the file "notes.pdf" is saved as "notes.pdf" and a link
  // under the general attachment label. In a folder a blank title stays empty, which pauses the
  // button.
  const title = draft.title.trim() || (projectId ? standIn : '');
  const folderPlaceholder = t(`academic.${isLink ? 'linkTitle' : 'fileName'}Placeholder`);
  // Relies on the order in `sourceOptions`: link first, file second.
  const [link, file] = sourceOptions(t);

  const save = async () => {
    // Besides narrowing the type, this stops a submission without an address or a file.
    if (!source) return;
    const { id, category } = draft;
    // A folder resource carries null as its project, while an attachment keeps both the subject
    // and the project.
    const place = { subject_id: subjectId, project_id: projectId ?? null };
    await add.mutateAsync({ id, title, category, source, ...place });
    // Runs after the await, so a failed save leaves the typed text, the chosen file and the id in
    // place for another try.
    set(emptyFields());
  };

  return (
    <form
      noValidate
      onSubmit={(event) => {
        event.preventDefault();
        void run(save);
      }}
      className="flex flex-col gap-3"
    >
      <OptionPicker<SourceKind>
        variant="segments"
        ariaLabel={t('academic.resourceType')}
        value={draft.kind}
        onChange={set('kind')}
        options={
          projectId
            ? [link, file]
            : [
                { ...link, label: t('academic.addLink') },
                { ...file, label: t('academic.uploadFile') },
              ]
        }
      />
      <TextInput
        aria-label={t('academic.resourceName')}
        placeholder={projectId ? t('academic.attachmentTitlePlaceholder') : folderPlaceholder}
        readOnly={isRunning}
        value={draft.title}
        onChange={set('title')}
      />
      {isLink ? (
        <TextInput
          type="url"
          aria-label={t('academic.linkUrl')}
          placeholder={t('academic.urlPlaceholder')}
          readOnly={isRunning}
          value={draft.url}
          onChange={set('url')}
        />
      ) : (
        <FileZone
          accept={projectId && ACCEPTED_FILES}
          file={draft.file}
          onChoose={(chosen) => set({ file: chosen })}
        />
      )}
      <OptionPicker
        label={t('academic.categoryLabel')}
        value={draft.category}
        onChange={set('category')}
        options={CATEGORY_CHIPS.map(({ value, text }) => ({ value, label: t(text) }))}
      />
      <PrimaryButton
        type="submit"
        icon="add"
        loading={isRunning}
        loadingText={t('common.saving')}
        {...paused(!source || !title)}
      >
        {t(projectId ? 'academic.attach' : 'academic.add')}
      </PrimaryButton>
    </form>
  );
}
