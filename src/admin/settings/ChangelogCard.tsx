/*
 * Edits release notes in Markdown and publishes them. One draft holds the id, the version and the
 * text; the fields, the template and the snippets write to it, and the preview renders it. The
 * publish button first asks for the PIN, whose callback passes publish to write. publish then
 * sends the draft, starts a new one and reports how much of the work succeeded.
 */
import { useState } from 'react';
import { randomUuid } from '@/core/ids';
import { APP_VERSION_LABEL } from '@/core/platform';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { Markdown } from '@/ui/Markdown';
import { PillButton } from '@/ui/PillButton';
import { Tabs } from '@/ui/Tabs';
import { TextArea } from '@/ui/TextArea';
import { TextInput } from '@/ui/TextInput';
import { useDraft } from '@/ui/useDraft';
import { publishChangelog } from '../data/changelog';
import { useRequestPin } from '../pin/PinGate';
import { showSuccess, showWarning, useWrite } from '../shared/feedback';
import { Card } from '../shared/layout';

// Release notes are written in Spanish, whatever the language of the interface.
const FULL_TEMPLATE = `### 🚀 Nuevas Funcionalidades
- **Nombre de la función:** Qué permite hacer.
- **Otra función:** Dónde encontrarla.

### ⚡ Mejoras & Rendimiento
- **Velocidad:** Qué carga más rápido.
- **Diseño:** Qué es más fácil de usar.

### 🐛 Corrección de Errores
- Solucionado un error al...
- Corregido un problema en...

### 🔒 Seguridad & Respaldo
- Reforzada la protección de...`;

/**
 * Each name is also the end of a text key under adminPage.changelog, so a new snippet needs a text
 * there too.
 */
const SNIPPETS = [
  [
    'feature',
    '### 🚀 Nuevas Funcionalidades\n- **Nueva Característica:** Descripción de la novedad...',
  ],
  ['improvement', '### ⚡ Mejoras\n- **Optimización:** Descripción de la mejora...'],
  ['fix', '### 🐛 Correcciones\n- Solucionado error en...'],
  ['security', '### 🔒 Seguridad\n- Reforzada la validación de...'],
] as const;

/**
 * These values end text keys under adminPage.changelog as well.
 */
const MODES = ['edit', 'preview'] as const;

/**
 * The id is made along with the draft, not when it is sent, so another attempt after a failure
 * carries the same id. It is a function because each release needs an id of its own.
 */
const newRelease = () => ({ id: randomUuid(), version: '', markdown: '' });

export function ChangelogCard() {
  const { t } = useTranslation();
  const requestPin = useRequestPin();
  // The setter is used in two ways: with an object of fields to change, and with the name of a
  // field, which gives the handler for its input.
  const [release, set] = useDraft(newRelease);
  // Switching to the preview unmounts the text area, but the text survives because it lives in the
  // draft and not in the field.
  const [mode, setMode] = useState<(typeof MODES)[number]>('edit');
  const [write, isPublishing] = useWrite(
    'Error saving changelog:',
    t('admin.settings.changelogError'),
  );
  const { version, markdown } = release;

  async function publish() {
    // If this call throws, the lines below don't run, so the typed notes and their id stay in the
    // draft for another try.
    const { isTranslated, isAnnounced } = await publishChangelog(release);
    // Clearing comes before the messages because the release is out by now, even if a later step
    // fell short. The new id keeps the next release apart from this one.
    set(newRelease());
    if (isTranslated && isAnnounced) return showSuccess(t('admin.settings.changelogSuccess'));
    // Reached only if the translation or the notice is missing, which calls for a warning and not
    // an error. False entries are filtered out: with the notice sent but no translation, the text
    // is the 'published' sentence followed by the 'untranslated' one.
    const sentences = [
      t('adminPage.changelog.published'),
      !isAnnounced && t('adminPage.changelog.noNotice'),
      !isTranslated && t('adminPage.warnings.untranslated'),
    ];
    showWarning(sentences.filter(Boolean).join(' '));
  }

  // While publishing, the disabled fieldset locks the form controls inside it, so the draft
  // doesn't change under the request; the publish button stands outside and shows itself busy
  // instead. The full template replaces the text, whereas a snippet is added after a blank line,
  // or stands alone if the text is empty. Publishing needs both a version and a text.
  return (
    <Card
      icon="rocket_launch"
      title={t('admin.settings.changelogTitle')}
      subtitle={t('admin.settings.changelogSubtitle')}
    >
      <fieldset disabled={isPublishing} className="min-w-0 space-y-4">
        <div className="flex flex-col gap-3 sm:flex-row sm:items-end">
          <TextInput
            label={t('admin.settings.changelogVersionLabel')}
            placeholder={t('adminPage.changelog.versionExample')}
            className="font-mono"
            value={version}
            onChange={set('version')}
          />
          <PillButton
            className="min-h-12 shrink-0"
            onClick={() => set({ version: `v${APP_VERSION_LABEL}` })}
          >
            {t('adminPage.changelog.useCurrent', { version: APP_VERSION_LABEL })}
          </PillButton>
        </div>
        <div className="flex flex-wrap gap-2">
          <PillButton
            tone="neutral"
            icon="description"
            title={t('adminPage.changelog.fullHint')}
            onClick={() => set({ markdown: FULL_TEMPLATE })}
          >
            {t('adminPage.changelog.full')}
          </PillButton>
          {SNIPPETS.map(([name, snippet]) => (
            <PillButton
              key={name}
              tone="neutral"
              onClick={() => set({ markdown: markdown ? `${markdown}\n\n${snippet}` : snippet })}
            >
              {t(`adminPage.changelog.${name}`)}
            </PillButton>
          ))}
        </div>
        <Tabs
          label={t('admin.settings.changelogContent')}
          tabs={MODES.map((value) => ({ value, label: t(`adminPage.changelog.${value}`) }))}
          value={mode}
          onChange={setMode}
          className="sm:max-w-xs"
        >
          {mode === 'edit' ? (
            <TextArea
              aria-label={t('admin.settings.changelogContent')}
              placeholder={t('adminPage.changelog.placeholder')}
              hint={t('adminPage.changelog.hint')}
              rows={9}
              className="max-h-none resize-y font-mono"
              value={markdown}
              onChange={set('markdown')}
            />
          ) : (
            <div className="min-h-60 rounded-xl border border-outline-variant p-4">
              {markdown ? (
                <Markdown>{markdown}</Markdown>
              ) : (
                <p className="flex flex-col items-center gap-2 py-14 text-center text-sm text-on-surface-variant">
                  <Icon name="visibility" size={32} />
                  {t('adminPage.changelog.nothingToPreview')}
                </p>
              )}
            </div>
          )}
        </Tabs>
      </fieldset>
      <PillButton
        tone="filled"
        icon="publish"
        isBusy={isPublishing}
        disabled={!markdown || !version}
        onClick={() => requestPin(t('admin.settings.saveChangelogTitle'), () => write(publish))}
      >
        {t('admin.settings.saveChangelog')}
      </PillButton>
    </Card>
  );
}
