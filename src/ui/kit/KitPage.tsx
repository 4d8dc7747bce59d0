/*
 * Puts the sample sections under one header, with a choice of theme and of language above them.
 * The theme is held in state here and written to storage, while the language is read and changed
 * through `useTranslation`. The sections take no props from the page and keep their own state, so
 * a change of theme leaves what was typed or opened in them as it was.
 */
import { type ReactNode, useState } from 'react';
import { applyTheme, themeIds } from '@/core/preferences/theme';
import { useTranslation } from '@/core/texts';
import { OptionPicker } from '../OptionPicker';
import { Select } from '../Select';
import { SettingsHeader } from '../SettingsHeader';
import { Colours } from './Colours';
import { Dates } from './Dates';
import { Dialogs } from './Dialogs';
import { Fields } from './Fields';
import { Moving } from './Moving';
import { Pieces } from './Pieces';

/** Every control in one place, to look at in each theme and language while building: `/src/ui/kit/`. */
export function KitPage() {
  const { language, changeLanguage } = useTranslation();
  // Falls back to `dark` when no theme has been stored yet.
  const [theme, setTheme] = useState(localStorage.getItem('theme') ?? 'dark');
  // Three things have to agree after a choice: the state moves the select, the stored id is what
  // the next load starts from, and `applyTheme` acts on the page. Without the first, the select
  // would go on showing the old theme.
  const choose = (id: string) => {
    setTheme(id);
    localStorage.setItem('theme', id);
    applyTheme(id);
  };
  return (
    <>
      <SettingsHeader title="Interface kit" subtitle="Corvelle" />
      <main className="page-column space-y-10 py-6">
        <div className="flex flex-wrap items-end gap-4">
          <Select
            label="Theme"
            value={theme}
            onChange={choose}
            options={themeIds.map((id) => ({ value: id, label: id }))}
          />
          <OptionPicker
            ariaLabel="Language"
            variant="segments"
            value={language}
            onChange={changeLanguage}
            options={[
              { value: 'es', label: 'Español' },
              { value: 'en', label: 'English' },
            ]}
          />
        </div>
        <Section title="Pieces">
          <Pieces />
        </Section>
        <Section title="Tabs, progress and menus">
          <Moving />
        </Section>
        <Section title="Fields">
          <Fields />
        </Section>
        <Section title="Dates and times">
          <Dates />
        </Section>
        <Section title="Dialogs">
          <Dialogs />
        </Section>
        <Section title="Colours">
          <Colours />
        </Section>
      </main>
    </>
  );
}

/**
 * Plain layout without state, so a new sample needs nothing but another `Section` around it.
 */
function Section({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section>
      <h2 className="mb-4 text-lg font-semibold">{title}</h2>
      {children}
    </section>
  );
}
