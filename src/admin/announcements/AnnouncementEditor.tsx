/*
 * Edits an announcement in a sheet, or creates one when none is given. The fields write to a draft
 * that toForm fills and toColumns turns back into columns. Submitting checks the draft, asks for
 * the PIN and only then runs `save` through useWrite; the sheet closes after a successful save and
 * stays open with its draft after a failure. A ref remembers which stored state the next edit is
 * based on.
 */
import { useRef, useState } from 'react';
import { randomUuid } from '@/core/ids';
import type { Announcement } from '@/core/system/announcements';
import { useTranslation } from '@/core/texts';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Select } from '@/ui/Select';
import { Sheet, SheetFooter, type SheetProps } from '@/ui/Sheet';
import { TextArea } from '@/ui/TextArea';
import { TextInput } from '@/ui/TextInput';
import { Toggle } from '@/ui/Toggle';
import { useDraft } from '@/ui/useDraft';
import { createAnnouncement, editAnnouncement } from '../data/announcements';
import { UnseenChange } from '../data/unseen';
import { useRequestPin } from '../pin/PinGate';
import { endsBeforeStart, toColumns, toForm } from '../rules/announcements';
import { useWrite } from '../shared/feedback';
import { goneOr, showOutcome } from './outcome';

/**
 * Pairs of stored value and text key. A row may have a type that isn't offered here, such as the
 * card's 'changelog'; the Select therefore gets the raw type as its placeholder.
 */
const TYPES = [
  ['info', 'typeInfo'],
  ['success', 'typeSuccess'],
  ['warning', 'typeWarning'],
  ['error', 'typeError'],
] as const;

const DISPLAYS = [
  ['banner', 'globalBanner'],
  ['persistent', 'persistent'],
] as const;

/** Stands for a button text of the author's own until one is typed. */
const CUSTOM = ' ';

/**
 * The first entry of each pair is saved as the button text itself. A stored 'ver' selects its
 * preset and an empty text the default, while something like 'Comprar ya' matches no entry and
 * opens as custom.
 */
const BUTTONS = [
  ['', 'buttonDefault'],
  ['ver', 'buttonViewDetails'],
  ['ir', 'buttonGoNow'],
  ['unirse', 'buttonJoin'],
  ['comprar', 'buttonBuy'],
  ['descubrir', 'buttonDiscover'],
  [CUSTOM, 'buttonCustom'],
] as const;

type Choices = typeof TYPES | typeof DISPLAYS | typeof BUTTONS;

export function AnnouncementEditor({
  announcement,
  onClose,
}: SheetProps<Announcement, 'announcement'>) {
  const { t } = useTranslation();
  const requestPin = useRequestPin();
  // Chosen once per opening, so that saving again after a failure sends the same id rather than a
  // new one.
  const [newId] = useState(randomUuid);
  // The row that edits are compared with. It starts as the given announcement and moves on when a
  // save meets a change not seen here. It is a ref because nothing on screen depends on it.
  const seen = useRef(announcement);
  const [form, set, changes] = useDraft(() => toForm(announcement));
  // Kept apart from the text, which may pass through a preset while it is typed: "ver", "verano".
  const [button, setButton] = useState<string>(
    BUTTONS.find(([value]) => value === form.target_button_text)?.[0] ?? CUSTOM,
  );
  // Holds back the messages for empty fields until the first attempt to save.
  const [wasSubmitted, setSubmitted] = useState(false);
  const [write, isSaving] = useWrite(
    'Error saving announcement:',
    goneOr(t('admin.announcements.errorSaving')),
  );

  // An edit passes on what `changes` yields, a new announcement all columns of the form. Both
  // promises share the catch below.
  async function save() {
    const shortfalls = await (seen.current
      ? editAnnouncement(seen.current, changes(toColumns))
      : createAnnouncement(newId, toColumns(form))
    ).catch((error) => {
      // Takes the stored row as the new basis, so the next attempt is made against what is there
      // now. The draft is kept.
      if (error instanceof UnseenChange) seen.current = error.stored;
      // Thrown again so that useWrite reports the failure and the sheet isn't closed below.
      throw error;
    });
    showOutcome(t('adminPage.announcements.saved'), shortfalls);
    onClose();
  }

  const endsEarly = endsBeforeStart(form);

  function submit() {
    setSubmitted(true);
    // Stops before the PIN request, so nobody has to enter a PIN for a form that can't be saved.
    // The flag set above makes the messages appear.
    if (!form.title || !form.message || endsEarly) return;
    const name = announcement ? 'editTitle' : 'createAnnouncement';
    requestPin(t(`admin.announcements.${name}`), () => write(save));
  }

  const options = (choices: Choices) =>
    choices.map(([value, label]) => ({
      value: String(value),
      label: t(`admin.announcements.${label}`),
    }));
  // Gives false before the first submit and for a filled field, otherwise the message.
  const required = (text: string) => wasSubmitted && !text && t('adminPage.announcements.required');

  return (
    <Sheet
      title={t(announcement ? 'admin.announcements.editTitle' : 'admin.announcements.new')}
      onClose={onClose}
    >
      <TextInput
        required
        label={t('admin.announcements.formTitle')}
        placeholder={t('admin.announcements.formTitlePlaceholder')}
        error={required(form.title)}
        value={form.title}
        onChange={set('title')}
      />
      <TextArea
        required
        label={t('admin.announcements.formMessage')}
        placeholder={t('admin.announcements.formMessagePlaceholder')}
        error={required(form.message)}
        value={form.message}
        onChange={set('message')}
      />
      <TextInput
        label={t('admin.announcements.formTargetUrl')}
        placeholder={t('admin.announcements.formTargetUrlPlaceholder')}
        autoCapitalize="none"
        value={form.target_url}
        onChange={set('target_url')}
      />
      {form.target_url && (
        <Select
          label={t('admin.announcements.formButtonText')}
          options={options(BUTTONS)}
          value={button}
          onChange={(value) => {
            // Only the menu sets this, so a custom text that happens to read "ver" halfway doesn't
            // close its input.
            setButton(value);
            // Choosing custom stores the single space, which keeps the text apart from the empty
            // default; the input trims it and so looks empty.
            set({ target_button_text: value });
          }}
        />
      )}
      {form.target_url && button === CUSTOM && (
        <TextInput
          aria-label={t('adminPage.announcements.customPlaceholder')}
          placeholder={t('adminPage.announcements.customPlaceholder')}
          value={form.target_button_text.trimStart()}
          onChange={set('target_button_text')}
        />
      )}
      <Select
        label={t('admin.announcements.formType')}
        placeholder={form.type}
        options={options(TYPES)}
        value={form.type}
        onChange={set('type')}
      />
      <div className="flex items-center gap-3 text-sm text-on-surface-variant">
        <span className="flex-1 font-medium">{t('admin.announcements.formStatus')}</span>
        {t(form.is_active ? 'admin.announcements.active' : 'admin.announcements.inactive')}
        <Toggle
          ariaLabel={t('admin.announcements.active')}
          checked={form.is_active}
          onChange={set('is_active')}
        />
      </div>
      <Select
        label={t('admin.announcements.formDisplay')}
        options={options(DISPLAYS)}
        value={form.display_type}
        onChange={set('display_type')}
      />
      {form.display_type === 'persistent' && (
        <>
          <TextInput
            type="datetime-local"
            label={t('admin.announcements.formStart')}
            value={form.starts_at}
            onChange={set('starts_at')}
          />
          <TextInput
            type="datetime-local"
            label={t('admin.announcements.formEnd')}
            error={endsEarly && t('adminPage.announcements.endsEarly')}
            value={form.ends_at}
            onChange={set('ends_at')}
          />
        </>
      )}
      <SheetFooter>
        <PrimaryButton variant="secondary" onClick={onClose}>
          {t('admin.announcements.cancel')}
        </PrimaryButton>
        <PrimaryButton type="submit" loading={isSaving} onClick={submit}>
          {t('admin.announcements.save')}
        </PrimaryButton>
      </SheetFooter>
    </Sheet>
  );
}
