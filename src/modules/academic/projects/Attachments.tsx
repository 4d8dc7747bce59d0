/*
 * Shows the resources attached to a project and, in a second mode, lets the user change them.
 * Being attached is not stored on the project: it means that a resource's `project_id` equals the
 * project's id, so the list is worked out from `resources` on each render. The manage mode ticks
 * existing resources through `attach` or creates new ones with `QuickAdd`, which is given the ids
 * of project and subject.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { PillButton } from '@/ui/PillButton';
import { showSaveFailure } from '../data/notices';
import type { Project } from '../data/projects';
import { type Resource, useLinkResource } from '../data/resources';
import { ResourceChecklist } from '../resources/fields';
import { openResource } from '../resources/openResource';
import { QuickAdd } from '../resources/QuickAdd';
import { describeContent, ResourceRow } from '../resources/ResourceRow';
import { Note, Section } from '../shared/Section';

const SUBHEADING = 'text-sm font-medium text-on-surface-variant';

export function Attachments({ project, resources }: { project: Project; resources: Resource[] }) {
  const { t } = useTranslation();
  const link = useLinkResource();
  const [isManaging, setManaging] = useState(false);
  // Serves as the filter of the plain list, as the tick in the checklist and as an exception to
  // its subject filter: an attached resource of another subject is still listed there, since it
  // could not be unticked otherwise.
  const isAttached = (resource: Resource) => resource.project_id === project.id;
  const attached = resources.filter(isAttached);
  // Ticking writes this project's id, unticking writes null. A resource holds one `project_id`, so
  // ticking one that belongs to another project moves it here. A failed write ends in the failure
  // notice, and `void` marks the promise as deliberately not awaited.
  const attach = ({ id }: Resource, isOn: boolean) =>
    void link.mutateAsync({ id, project_id: isOn ? project.id : null }).catch(showSaveFailure);

  return (
    <Section
      framed
      icon="attach_file"
      title={t('academic.projectAttachmentsTitle')}
      action={
        <PillButton
          tone="plain"
          icon={isManaging ? 'check' : 'edit'}
          onClick={() => setManaging(!isManaging)}
          className="-my-2 -mr-2"
        >
          {t(isManaging ? 'common.done' : 'academic.manageAttachments')}
        </PillButton>
      }
    >
      {isManaging ? (
        <>
          <h4 className={SUBHEADING}>{t('academic.linkExistingResources')}</h4>
          <ResourceChecklist
            resources={resources.filter(
              (resource) => resource.subject_id === project.subject_id || isAttached(resource),
            )}
            isChecked={isAttached}
            onChange={attach}
          />
          <h4 className={SUBHEADING}>{t('academic.addNewAttachment')}</h4>
          <QuickAdd subjectId={project.subject_id} projectId={project.id} />
        </>
      ) : (
        <>
          {attached.length === 0 && <Note>{t('academic.noAttachments')}</Note>}
          {attached.map((resource) => (
            <ResourceRow
              key={resource.id}
              resource={resource}
              detail={describeContent(resource, t)}
              onOpen={openResource}
            />
          ))}
        </>
      )}
    </Section>
  );
}
