/*
 * Shows one help guide in a sheet, with its summary, steps, tips and a button to close. A guide
 * brings either sections or a plain list of steps, and both are first turned into one list of
 * sections, so the rest handles a single shape. Tabs appear from two sections on; a single one
 * stands bare. The guide's own texts are marked as Spanish, while the labels around them are
 * translated.
 */
import { useState } from 'react';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { Sheet, SheetFooter } from '@/ui/Sheet';
import { Tabs } from '@/ui/Tabs';
import type { HelpGuideDetail, HelpGuideSection } from './guide';

export function GuideModal({ guide, onClose }: { guide: HelpGuideDetail; onClose: () => void }) {
  const { t } = useTranslation();
  // An index into `sections`, which is also the value of each tab. It starts at 0 on mount only,
  // so a different guide needs a new mount to open at its first section.
  const [selected, setSelected] = useState(0);
  const { steps, tips = [] } = guide;
  // Sections win when a guide has both, even an empty list of them. Steps alone become one
  // section, and neither gives an empty list.
  const sections: HelpGuideSection[] =
    guide.sections ?? (steps ? [{ title: t('supportPage.help.mainSteps'), steps }] : []);
  const section = sections[selected];
  // Without a section there is no panel, just the summary and any tips. The key makes React mount
  // `Steps` anew when the tab changes, which plays its fade-in again.
  const panel = section && <Steps key={selected} section={section} />;

  return (
    <Sheet
      wide
      title={
        <span lang="es" className="flex items-center gap-2">
          <Icon name={guide.icon} className="text-primary" />
          {guide.title}
        </span>
      }
      subtitle={t('supportPage.help.guide')}
      onClose={onClose}
    >
      <div lang="es" className="space-y-4">
        <p className="text-on-surface-variant">{guide.summary}</p>
        {sections.length > 1 ? (
          <Tabs
            label={guide.title}
            tabs={sections.map(({ title, icon = 'menu_book' }, value) => ({
              value,
              icon,
              label: title,
            }))}
            value={selected}
            onChange={setSelected}
          >
            {panel}
          </Tabs>
        ) : (
          panel
        )}
      </div>
      {tips.length > 0 && (
        <aside className="rounded-2xl bg-primary/10 p-4">
          <h3 className="mb-2 flex flex-wrap items-center gap-2 font-semibold">
            <Icon name="lightbulb" size={20} className="text-primary" />
            {t('supportPage.help.tips')}
          </h3>
          <ul lang="es" className="list-disc space-y-1 pl-5 text-sm">
            {tips.map((tip) => (
              <li key={tip}>{tip}</li>
            ))}
          </ul>
        </aside>
      )}
      <SheetFooter>
        <PrimaryButton onClick={onClose}>{t('common.understood')}</PrimaryButton>
      </SheetFooter>
    </Sheet>
  );
}

/**
 * The number shown is the step's own `step`, not its position. It is also the list key, so it must
 * be unique within a section.
 */
function Steps({ section }: { section: HelpGuideSection }) {
  return (
    <div className="animate-fade-in">
      <h3 className="mb-3 flex items-center gap-2 font-semibold">
        <Icon name={section.icon ?? 'checklist'} size={20} className="text-primary" />
        {section.title}
      </h3>
      <ol className="space-y-2">
        {section.steps.map(({ step, title, description }) => (
          <li key={step} className="flex gap-3 rounded-2xl bg-surface-container-low p-3">
            <span className="flex size-[calc(var(--glyph)*7)] shrink-0 items-center justify-center rounded-full bg-primary text-sm font-bold text-on-primary">
              {step}
            </span>
            <div>
              <h4 className="font-semibold">{title}</h4>
              <p className="text-sm text-on-surface-variant">{description}</p>
            </div>
          </li>
        ))}
      </ol>
    </div>
  );
}
