/*
 * Edits the legal texts as one draft and publishes them together under the next version number.
 * Typing changes only the draft; the publish button opens a confirmation, confirming asks for the
 * PIN, and the PIN starts the write. The answer brings a version number that the draft takes over
 * whether or not the texts were published. The texts last published are kept beside the draft, to
 * tell whether there is anything new to publish.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { ConfirmationModal } from '@/ui/ConfirmationModal';
import { PillButton } from '@/ui/PillButton';
import { Tabs } from '@/ui/Tabs';
import { TextArea } from '@/ui/TextArea';
import { useDraft } from '@/ui/useDraft';
import { useSheet } from '@/ui/useSheet';
import { publishLegalDocs } from '../data/settings';
import { useRequestPin } from '../pin/PinGate';
import { LEGAL_TYPES, type LegalDocs, type LegalType } from '../rules/settings';
import { showSuccess, showWarning, useWrite } from '../shared/feedback';
import { Card } from '../shared/layout';
import { Notice } from '../shared/tones';
import { LegalHistory } from './LegalHistory';

/**
 * The tabs look their icon up by document type, so a new type needs an entry here.
 */
const DOCUMENT_ICONS = { terms: 'gavel', privacy: 'shield', cookies: 'cookie' };

interface LegalCardProps {
  stored: LegalDocs;
  /** Their setting can't be read: publishing the same texts again repairs it. */
  isUnreadable: boolean;
}

export function LegalCard({ stored, isUnreadable }: LegalCardProps) {
  const { t } = useTranslation();
  const requestPin = useRequestPin();
  // The version is part of the draft: a later read must not pass old texts off as based on it.
  const [docs, set] = useDraft(stored);
  // Read from `stored` on the first render only. Later it moves on in `publish` alone, so a
  // refetch can't change what the draft is compared with.
  const [published, setPublished] = useState(stored);
  // Compares texts and not versions: taking over a new version number doesn't enable the button,
  // and typing a text back to what it was disables it again.
  const isChanged = LEGAL_TYPES.some((type) => docs[type] !== published[type]);
  const [isAsking, ask, stopAsking] = useSheet();
  const [chosen, choose] = useState<LegalType>('terms');
  // Stays set until a later attempt gets through; an attempt that throws leaves it as it is.
  const [hasMoved, setMoved] = useState(false);
  const [isHistoryOpen, openHistory, closeHistory] = useSheet();
  const [write, isPublishing] = useWrite(
    'Error saving legal docs:',
    t('admin.settings.legalDocsError'),
  );
  const nameOf = (type: LegalType) => t(`adminPage.legal.${type}`);

  // `docs` is the draft as it stood when the confirmation was accepted. Anything typed while the
  // write runs is not sent, and still counts as a change afterwards. If the call throws,
  // `useWrite` reports it and the draft stays.
  async function publish() {
    const { isPublished, version, untranslated } = await publishLegalDocs(docs);
    // Done before the check below, so that after a refusal the next attempt is based on the
    // version just returned.
    set({ version });
    setMoved(!isPublished);
    if (!isPublished) return;
    if (untranslated.length > 0) {
      const names = untranslated.map(nameOf).join(', ');
      return showWarning(t('adminPage.legal.untranslated', { names }));
    }
    // Texts without a translation can be published again as they are.
    setPublished(docs);
    showSuccess(t('admin.settings.legalDocsSuccess'));
  }

  // The confirmation closes first, so the PIN dialog doesn't have to share the screen with it.
  function confirm() {
    stopAsking();
    requestPin(t('admin.settings.actionLegalDocs'), () => write(publish));
  }

  // The number shown is the one the next publication would get: a draft based on version 2 reads
  // v3. The text area is keyed by document, so each tab gets a fresh field instead of one that
  // keeps its state across texts.
  return (
    <Card
      icon="gavel"
      title={t('admin.settings.legalDocsTitle')}
      subtitle={`${t('admin.settings.legalDocsDesc')} (v${docs.version + 1})`}
      action={
        <PillButton tone="neutral" icon="history" onClick={() => openHistory(true)}>
          {t('adminPage.legal.history')}
        </PillButton>
      }
    >
      <Tabs
        label={t('admin.settings.legalDocsTitle')}
        tabs={LEGAL_TYPES.map((value) => ({
          value,
          label: nameOf(value),
          icon: DOCUMENT_ICONS[value],
        }))}
        value={chosen}
        onChange={choose}
      >
        <TextArea
          key={chosen}
          label={`${nameOf(chosen)} (ES)`}
          hint={t('adminPage.legal.length', { n: docs[chosen].length.toLocaleString() })}
          placeholder={t('adminPage.legal.placeholder')}
          rows={15}
          className="max-h-[80dvh]! resize-y font-mono"
          value={docs[chosen]}
          onChange={set(chosen)}
        />
      </Tabs>
      {hasMoved && (
        <Notice role="alert" tone="error" icon="error">
          {t('adminPage.legal.moved')}
        </Notice>
      )}
      <div className="flex flex-wrap items-center gap-3">
        <PillButton
          tone="filled"
          icon="publish"
          isBusy={isPublishing}
          disabled={!isChanged && !isUnreadable}
          onClick={() => ask(true)}
        >
          {t('adminPage.legal.publish')}
        </PillButton>
        <p className="text-sm text-on-surface-variant">{t('adminPage.legal.note')}</p>
      </div>
      <ConfirmationModal
        isOpen={isAsking === true}
        icon="publish"
        isDestructive={false}
        title={t('adminPage.legal.confirmTitle', { version: docs.version + 1 })}
        message={t('adminPage.legal.confirmMessage')}
        confirmText={t('adminPage.legal.confirm')}
        onClose={stopAsking}
        onConfirm={confirm}
      />
      {isHistoryOpen && <LegalHistory onClose={closeHistory} />}
    </Card>
  );
}
