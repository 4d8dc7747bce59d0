/*
 * Shows the stored templates as a row of buttons, with one more to save the current draft and one
 * to clear the list. The stored list is the authority: after a save, the component shows what the
 * store returns and judges success by whether the draft is in it.
 */
import { useEffect, useState } from 'react';
import { showError, showToast } from '@/core/notices/toast';
import { fetchText, useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import {
  addQuickReply,
  loadQuickReplies,
  MAX_QUICK_REPLIES,
  removeQuickReply,
} from '../data/quickReplies';

/**
 * How long the save button shows its confirmation, in milliseconds.
 */
const SAVED_MS = 1500;
const CHIP =
  'flex min-h-9 shrink-0 items-center gap-1 rounded-full px-3 text-sm font-medium -outline-offset-2 transition-colors';

interface QuickRepliesProps {
  /** The text in the reply box. */
  draft?: string;
  /**
   * Gets the bare template; joining it with the draft is left to the caller.
   */
  onUse: (template: string) => void;
}

/** Reply templates, kept on this device. */
export function QuickReplies({ draft = '', onUse }: QuickRepliesProps) {
  const { t } = useTranslation();
  // Passed as a function, so storage is read for the first render and not on each one.
  const [templates, setTemplates] = useState(loadQuickReplies);
  const [isSaved, setSaved] = useState(false);
  // A draft of nothing but spaces counts as empty and can't be saved.
  const text = draft.trim();

  useEffect(() => {
    if (!isSaved) return undefined;
    // The last argument is handed to `setSaved`, which takes the confirmation back. The cleanup
    // stops the timer if the row goes away first.
    const timer = setTimeout(setSaved, SAVED_MS, false);
    return () => clearTimeout(timer);
  }, [isSaved]);

  async function save() {
    const stored = addQuickReply(text);
    setTemplates(stored);
    setSaved(stored.includes(text));
    // Tested before the size, so a template that is already in a full list counts as saved and not
    // as refused.
    if (stored.includes(text)) {
      showToast({ message: t('support.quickReplySaved'), icon: 'bookmark_added', duration: 2500 });
    } else if (stored.length >= MAX_QUICK_REPLIES) {
      // The count comes from the returned list; a list of twenty gives n = 20.
      showError(await fetchText('supportPage.templatesFull', { n: stored.length }), {
        icon: 'warning',
      });
    } else {
      showError(await fetchText('supportPage.templateNotSaved'));
    }
  }

  function clear() {
    for (const template of templates) removeQuickReply(template);
    setTemplates([]);
  }

  // Has to stay below the hooks, which must run on each render. With neither templates nor a draft
  // there is nothing to offer.
  if (templates.length === 0 && !text) return null;
  return (
    <div className="scroll-row gap-2">
      {templates.map((template) => (
        <button
          key={template}
          type="button"
          title={template}
          onClick={() => onUse(template)}
          className={`${CHIP} max-w-40 bg-surface-container-high hover:bg-surface-container-highest`}
        >
          <span className="truncate">{template}</span>
        </button>
      ))}
      {text && (
        <button
          type="button"
          title={t('support.saveAsQuickReply')}
          onClick={() => void save()}
          className={`${CHIP} ${isSaved ? 'bg-success/10 text-success' : 'bg-primary/10 text-primary hover:bg-primary/20'}`}
        >
          <Icon name={isSaved ? 'check' : 'bookmark_add'} size={18} />
          {t(isSaved ? 'support.saved' : 'support.quickReplySave')}
        </button>
      )}
      {templates.length > 0 && (
        <button
          type="button"
          title={t('support.clearQuickReplies')}
          onClick={clear}
          className={`${CHIP} text-on-surface-variant hover:text-error`}
        >
          {t('support.clearQuickReplies')}
        </button>
      )}
    </div>
  );
}
