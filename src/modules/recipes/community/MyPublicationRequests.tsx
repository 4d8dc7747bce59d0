/*
 * Shows a user's own publications as a collapsible list, split into active and past ones, beside
 * their metrics, and lets the user retract, delete or clear them after a confirmation. One query
 * supplies the list, which passes down as props. Cards and the clear button change nothing
 * themselves: they hand a question up through onAsk, and the question held at the top decides
 * whether a dialog is open. The dialog then runs the matching mutation, with the question's name
 * choosing the texts and the icon as well.
 */
import { useState } from 'react';
import { showToast } from '@/core/notices';
import { useTranslation } from '@/core/texts';
import { Disclosure } from '@/ui/Collapse';
import { Icon } from '@/ui/Icon';
import { PillButton } from '@/ui/PillButton';
import { Tabs } from '@/ui/Tabs';
import { useSheet } from '@/ui/useSheet';
import {
  useClearPublicationHistory,
  useDeletePublication,
  useMyPublications,
  useRetractPublication,
} from '../data/publications';
import { isActive } from '../rules/publications';
import type { PublicRecipe } from '../rules/recipeMapping';
import { ActionDialog } from '../shared/ActionDialog';
import { PublicationStatusChip } from '../shared/PublicationStatusChip';
import { bulleted } from '../shared/RecipeCard';
import { RecipePhoto } from '../shared/RecipePhoto';
import { CreatorMetrics } from './CreatorMetrics';

/**
 * A union told apart by name, because clearing concerns the whole history and so carries no
 * publication. Testing the name is what lets the type checker reach publication for the other two.
 */
type Question = { name: 'retract' | 'delete'; publication: PublicRecipe } | { name: 'clear' };

/**
 * Keyed by the names in Question: a new kind of question needs an entry here, or the lookup after
 * its mutation no longer type-checks.
 */
const DONE_ICONS = { retract: 'undo', delete: 'delete', clear: 'cleaning_services' };

export function MyPublicationRequests() {
  // The empty default covers the time before the list is read, so nothing is drawn then, just as
  // for a user without publications. The dialog stands outside the length check: when the last
  // publication goes and the list empties, an open dialog stays mounted and can finish.
  const { data: publications = [] } = useMyPublications();
  const [question, ask, close] = useSheet<Question>();
  return (
    <>
      {publications.length > 0 && (
        <div className="flex flex-col gap-4 lg:flex-row lg:items-start lg:*:flex-1">
          <CreatorMetrics publications={publications} />
          <Requests publications={publications} onAsk={ask} />
        </div>
      )}
      {question && <QuestionDialog question={question} onClose={close} />}
    </>
  );
}

interface RequestsProps {
  publications: PublicRecipe[];
  onAsk: (question: Question) => void;
}

function Requests({ publications, onAsk }: RequestsProps) {
  const { t } = useTranslation();
  const [tab, setTab] = useState<'active' | 'history'>('active');
  // The same test, once plain and once negated, splits the list without overlap or remainder. Of 5
  // publications with 2 active, the tabs count 2 and 3.
  const active = publications.filter(isActive);
  const past = publications.filter((one) => !isActive(one));
  // Counted among the active ones. At 0 the badge is hidden, at 1 it takes the singular text, and
  // from 2 on the plural one.
  const pending = active.filter(({ status }) => status === 'pending').length;
  const shown = tab === 'active' ? active : past;
  // The const assertion keeps the values as the literals 'active' and 'history' instead of plain
  // strings, in line with the type of the tab state.
  const tabs = [
    { value: 'active', label: t('myPublications.activeTab', { n: active.length }) },
    { value: 'history', label: t('myPublications.historyTab', { n: past.length }) },
  ] as const;

  // With 1 active and no past publication, the line below the title has just the singular text,
  // because the second argument is then false. With 0 active it uses the plural text, with n as 0.
  const title = (
    <>
      <Icon name="send" className="text-primary" />
      <span className="min-w-0 flex-1">
        <span className="mr-2">{t('myPublications.title')}</span>
        {pending > 0 && (
          <span className="inline-block rounded-full bg-warning/15 px-2 py-0.5 text-xs text-warning">
            {t(`myPublications.${pending > 1 ? 'pending' : 'onePending'}`, { n: pending })}
          </span>
        )}
        <span className="block text-sm font-normal text-on-surface-variant">
          {bulleted(
            t(`myPublications.${active.length === 1 ? 'oneActive' : 'active'}`, {
              n: active.length,
            }),
            past.length > 0 && t('myPublications.past', { n: past.length }),
          )}
        </span>
      </span>
    </>
  );

  // Without past publications the slice leaves just the active tab, and the clear button is held
  // back too, so there is no offer to clear an empty history.
  return (
    <Disclosure title={title} className="control-card min-w-0 p-4">
      <div className="flex flex-col gap-2 pt-3">
        <Tabs
          label={t('myPublications.title')}
          tabs={past.length > 0 ? tabs : tabs.slice(0, 1)}
          value={tab}
          onChange={setTab}
        />
        {tab === 'history' && past.length > 0 && (
          <PillButton
            tone="plain"
            icon="cleaning_services"
            className="self-end"
            onClick={() => onAsk({ name: 'clear' })}
          >
            {t('myPublications.clearAll')}
          </PillButton>
        )}
        {shown.length === 0 && (
          <p className="py-4 text-center text-sm text-on-surface-variant">
            {t(tab === 'active' ? 'myPublications.noActive' : 'myPublications.noHistory')}
          </p>
        )}
        {shown.map((publication) => (
          <RequestCard key={publication.id} publication={publication} onAsk={onAsk} />
        ))}
      </div>
    </Disclosure>
  );
}

function RequestCard({
  publication,
  onAsk,
}: Pick<RequestsProps, 'onAsk'> & { publication: PublicRecipe }) {
  const { t } = useTranslation();
  const { title, imageUrl, created_at, status, admin_feedback } = publication;
  // This one choice drives the button's tone, icon and text as well as the question it asks, so
  // they can't disagree. An active publication is retracted, one that is no longer active is
  // deleted.
  const name = isActive(publication) ? 'retract' : 'delete';
  return (
    <article className="control-card flex flex-col gap-2 p-3 pb-1">
      <div className="flex flex-wrap items-center gap-x-3 gap-y-1">
        <RecipePhoto url={imageUrl} iconSize={24} className="size-12 rounded-xl" />
        <div className="min-w-0 flex-[1_1_6rem]">
          <h3 className="line-clamp-2 font-semibold break-words">{title}</h3>
          <p className="text-xs text-on-surface-variant">
            {t('myPublications.sent', { date: new Date(created_at).toLocaleDateString() })}
          </p>
        </div>
        <PublicationStatusChip
          status={status}
          labelOf={(known) => t(`myPublications.status.${known}`)}
        />
      </div>
      {admin_feedback && (
        <div className="rounded-xl bg-surface-container p-3 text-sm">
          <p className="flex items-center gap-1.5 font-semibold">
            <Icon name="rate_review" size={16} />
            {t('myPublications.note')}
          </p>
          <p className="text-on-surface-variant italic">"{admin_feedback}"</p>
        </div>
      )}
      <PillButton
        tone={name === 'retract' ? 'danger' : 'plain'}
        icon={name === 'retract' ? 'link_off' : 'delete'}
        className="-mr-2 self-end"
        onClick={() => onAsk({ name, publication })}
      >
        {t(`myPublications.${name}.button`)}
      </PillButton>
    </article>
  );
}

function QuestionDialog({ question, onClose }: { question: Question; onClose: () => void }) {
  const { t } = useTranslation();
  const retract = useRetractPublication();
  const remove = useDeletePublication();
  const clear = useClearPublicationHistory();
  const { name } = question;

  // The toast waits for the mutation. If that rejects, the toast is skipped and the rejection
  // passes on to ActionDialog, which has the failure text; catching it here would make a failed
  // action look done.
  async function carryOut() {
    if (question.name === 'clear') await clear.mutateAsync();
    else if (question.name === 'delete') await remove.mutateAsync(question.publication);
    else await retract.mutateAsync(question.publication);
    showToast({ message: t(`myPublications.${name}.done`), icon: DONE_ICONS[name] });
  }

  // The keys are built from the name, so each kind of question needs its own title, message,
  // confirm, failed and done texts under myPublications.
  return (
    <ActionDialog
      title={t(`myPublications.${name}.title`)}
      message={t(`myPublications.${name}.message`)}
      confirmText={t(`myPublications.${name}.confirm`)}
      action={carryOut}
      failure={t(`myPublications.${name}.failed`)}
      onClose={onClose}
    />
  );
}
