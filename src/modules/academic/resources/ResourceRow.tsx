/*
 * Draws a resource as an icon, a title and a line of details, either bare for use inside another
 * control or as a pressable row. `ResourceRow` wraps `ResourceSummary` in a button and leaves the
 * meaning of a press to `onOpen`, adapting its hint and end icon to whether it leads to a folder,
 * a download or a web page.
 */
import type { ReactNode } from 'react';
import { formatFileSize } from '@/core/formats';
import { type Translate, useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { IconTile } from '@/ui/IconTile';
import { Pill } from '@/ui/Pill';
import type { Resource } from '../data/resources';
import { getResourceFileMeta, RESOURCE_CATEGORIES } from '../rules/resources';

/**
 * A link has no size to show, so it gets a fixed label; other types show their formatted file
 * size.
 */
export const describeContent = ({ type, size }: Resource, t: Translate) =>
  type === 'link' ? t('academic.webLink') : formatFileSize(size);

/** The icon, the title and a line about a resource. */
export function ResourceSummary({ resource, detail }: { resource: Resource; detail?: string }) {
  const { t } = useTranslation();
  const { icon, color, badge } = getResourceFileMeta(resource);
  // Falls back to 'others' for a value outside the known categories, so the text key below is
  // built from a known name. Such a resource still shows a pill, labelled as 'others', whereas one
  // with no category or with 'others' itself shows none.
  const category = RESOURCE_CATEGORIES.find((one) => one === resource.category) ?? 'others';
  return (
    <>
      <IconTile icon={icon} color={color} />
      <span className="min-w-0 flex-1 text-left">
        <span className="block truncate text-base font-medium text-on-surface">
          {resource.title}
        </span>
        <span className="flex flex-wrap items-center gap-x-2 gap-y-1 text-xs text-on-surface-variant">
          {detail && <span className="line-clamp-2">{detail}</span>}
          <Pill color={color}>{badge}</Pill>
          {resource.category && resource.category !== 'others' && (
            <Pill>{t(`academicPage.resource.categories.${category}`)}</Pill>
          )}
        </span>
      </span>
    </>
  );
}

interface ResourceRowProps {
  resource: Resource;
  detail?: string;
  /**
   * The result is ignored, so an async function fits as well, but it has to handle its own errors.
   */
  onOpen: (resource: Resource) => unknown;
  /** The press shows the resource's folder instead of its content. */
  leadsToFolder?: boolean;
  /**
   * Blocks the press and hides the end icon. `children` are not affected and stay usable.
   */
  disabled?: boolean;
  /** A button at the end of the row. */
  children?: ReactNode;
}

/**
 * `children` sit beside the main button and not inside it, because HTML does not allow a button
 * within a button.
 */
export function ResourceRow(props: ResourceRowProps) {
  const { resource, detail, onOpen, leadsToFolder, disabled, children } = props;
  const { t } = useTranslation();
  // Anything that is not a link is treated as a downloadable file.
  const isFile = resource.type !== 'link';
  const contentIcon = isFile ? 'download' : 'open_in_new';
  return (
    <div className="control-card flex items-center">
      <button
        type="button"
        disabled={disabled}
        title={isFile && !leadsToFolder ? t('academicPage.resource.downloadHint') : undefined}
        onClick={() => void onOpen(resource)}
        className="flex min-w-0 flex-1 items-center gap-3 rounded-2xl p-3 transition enabled:hover:bg-surface-container"
      >
        <ResourceSummary resource={resource} detail={detail} />
        {!disabled && (
          <Icon
            name={leadsToFolder ? 'chevron_right' : contentIcon}
            size={20}
            className="text-on-surface-variant"
          />
        )}
      </button>
      {children}
    </div>
  );
}
