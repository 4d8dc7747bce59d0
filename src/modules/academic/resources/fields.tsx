/*
 * Shared pieces of the resource forms: the category choices, the switch between link and file, the
 * file field and a checklist of existing resources. `sourceOf` gives a form the one value to save,
 * and a blank address or a missing file both come out falsy, so callers can test it with a plain
 * `!source`. The components keep no selection of their own; the caller passes the current values
 * in and receives changes through callbacks.
 */
import { formatFileSize } from '@/core/formats';
import { type TextKey, type Translate, useTranslation } from '@/core/texts';
import { Checkbox } from '@/ui/Checkbox';
import { FileChooser } from '@/ui/FileChooser';
import { Icon } from '@/ui/Icon';
import type { Resource } from '../data/resources';
import type { ResourceCategory } from '../rules/resources';
import { DASHED_BUTTON } from '../shared/buttons';
import { Note } from '../shared/Section';
import { describeContent, ResourceSummary } from './ResourceRow';

/**
 * The order here is the order of the chips. `as const satisfies` keeps the exact literal values
 * for callers while the compiler checks each entry against the known categories and text keys.
 */
export const CATEGORY_CHIPS = [
  { value: 'clases', icon: 'slideshow', text: 'academic.categoryClases' },
  { value: 'talleres', icon: 'assignment', text: 'academic.categoryTalleres' },
  { value: 'examenes', icon: 'quiz', text: 'academic.categoryExamenes' },
  { value: 'lecturas', icon: 'menu_book', text: 'academic.categoryLecturas' },
  { value: 'others', icon: 'label', text: 'academic.categoryOthers' },
] as const satisfies { value: ResourceCategory; icon: string; text: TextKey }[];

/**
 * The two sides of the switch; `sourceOf` treats anything other than 'file' as a link.
 */
export type SourceKind = 'link' | 'file';

/**
 * A function, because the labels need the current translation. `QuickAdd` takes the two entries
 * apart by position, so their order must not change.
 */
export const sourceOptions = (t: Translate) =>
  [
    { value: 'link', icon: 'link', label: t('academic.resourceTypeLink') },
    { value: 'file', icon: 'description', label: t('academic.resourceTypeDocument') },
  ] as const;

/** The typed address or the chosen file, whichever the form's switch stands on. */
export const sourceOf = (draft: { kind: string; url: string; file: File | undefined }) =>
  draft.kind === 'file' ? draft.file : draft.url.trim();

interface FileZoneProps {
  file: File | undefined;
  onChoose: (file: File) => void;
  /**
   * The file types offered. When undefined there is no restriction given, and the button's prompt
   * changes from 'tapToUpload' to 'selectFile'.
   */
  accept: string | undefined;
}

/**
 * One button serves for both choosing and replacing. Before a choice it shows a prompt and the
 * size limit; afterwards the file's name and size take their places. The limit is just text here,
 * and no size is checked in this component.
 */
export function FileZone({ file, onChoose, accept }: FileZoneProps) {
  const { t } = useTranslation();
  return (
    <FileChooser accept={accept} onChoose={onChoose}>
      {(choose) => (
        <button
          type="button"
          onClick={choose}
          className={`${DASHED_BUTTON} w-full flex-col gap-0.5! p-4 text-sm`}
        >
          <Icon name={file ? 'description' : 'upload_file'} size={28} className="text-primary" />
          <span className="max-w-full truncate text-on-surface">
            {file?.name ?? t(accept ? 'academic.tapToUpload' : 'academic.selectFile')}
          </span>
          <span className="text-xs">
            {file ? formatFileSize(file.size) : t('academic.max10mb')}
          </span>
        </button>
      )}
    </FileChooser>
  );
}

interface ResourceChecklistProps {
  resources: Resource[];
  /**
   * Asked for each resource on each render, so the caller decides where the selection is kept.
   */
  isChecked: (resource: Resource) => boolean;
  /**
   * Receives the new state of the box, so the caller need not work out the opposite of the old
   * one.
   */
  onChange: (resource: Resource, checked: boolean) => void;
}

/**
 * Each checkbox uses the resource summary as its label, so a press on the icon or title counts as
 * well. An empty list gives a note in place of an empty frame.
 */
export function ResourceChecklist({ resources, isChecked, onChange }: ResourceChecklistProps) {
  const { t } = useTranslation();
  if (resources.length === 0) return <Note>{t('academic.noResourcesInSubject')}</Note>;
  return (
    <div className="max-h-60 overflow-y-auto rounded-xl border border-outline-variant/60 px-3 py-1">
      {resources.map((resource) => (
        <Checkbox
          key={resource.id}
          checked={isChecked(resource)}
          onChange={(checked) => onChange(resource, checked)}
          className="py-1.5"
        >
          <ResourceSummary resource={resource} detail={describeContent(resource, t)} />
        </Checkbox>
      ))}
    </div>
  );
}
