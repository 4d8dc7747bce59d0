/*
 * Shows the help guides and the frequent questions, both narrowed by one search text. The lists
 * are imported constants, filtered anew on each render, so the counts and empty messages follow
 * the typing directly. Pressing a guide card puts its detail into the sheet state, which mounts
 * the modal. The contact section at the end stays whatever the search finds.
 */
import { useState } from 'react';
import { useNavigate } from 'react-router';
import { finderOf } from '@/core/formats';
import { useTranslation } from '@/core/texts';
import { EmptyState } from '@/ui/EmptyState';
import { Icon } from '@/ui/Icon';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { SearchInput } from '@/ui/SearchInput';
import { SettingsHeader } from '@/ui/SettingsHeader';
import { useSheet } from '@/ui/useSheet';
import { FaqList } from './help/FaqList';
import { helpFaqs } from './help/faqs';
import { GuideModal } from './help/GuideModal';
import type { HelpGuide, HelpGuideDetail } from './help/guide';
import { moduleGuides } from './help/guides';

export default function HelpCenter() {
  const { t } = useTranslation();
  const navigate = useNavigate();
  // Kept exactly as typed, since the field shows it and both empty messages quote it back.
  const [query, setQuery] = useState('');
  // Holds the detail of the opened guide, not its card: open receives card.fullData, and the modal
  // is mounted only while a value is set.
  const [guide, open, close] = useSheet<HelpGuideDetail>();

  // One matcher serves both lists, so a search text is judged by the same rule for guides and
  // questions.
  const isFound = finderOf(query);
  // Only the title and description are searched; a word that occurs solely in fullData does not
  // find its guide. With two matches the heading counts 2 and the grid holds two cards, and with
  // none the empty state takes the grid's place.
  const guides = moduleGuides.filter(({ title, description }) => isFound(title, description));
  // Filtered separately from the guides, so a search can empty one section and leave the other
  // filled. The answer counts too, so a question may be listed without containing the search text
  // itself.
  const faqs = helpFaqs.filter(({ question, answer }) => isFound(question, answer));

  return (
    <>
      <SettingsHeader title={t('infoHelp.helpCenter')} subtitle={t('supportPage.help.subtitle')} />
      <main className="page-column space-y-6 pt-4 pb-10">
        <SearchInput
          placeholder={t('helpCenter.searchPlaceholder')}
          value={query}
          onChange={setQuery}
        />

        <section className="space-y-3">
          <Head
            icon="menu_book"
            title={t('helpCenter.activeGuides')}
            count={t('supportPage.help.available', { n: guides.length })}
          />
          {guides.length === 0 ? (
            <EmptyState
              icon="search_off"
              title={t('supportPage.help.noGuides', { query })}
              className="wrap-anywhere"
            />
          ) : (
            <div lang="es" className="grid grid-cols-1 gap-3 sm:grid-cols-2">
              {guides.map((card) => (
                <GuideCard key={card.id} card={card} onPress={() => open(card.fullData)} />
              ))}
            </div>
          )}
        </section>

        <section className="control-card">
          <div className="p-4">
            <Head
              icon="quiz"
              title={t('helpCenter.faqTitle')}
              count={t('supportPage.help.topics', { n: faqs.length })}
            />
          </div>
          <FaqList faqs={faqs} />
          {faqs.length === 0 && (
            <p className="px-4 pb-6 text-center text-sm text-on-surface-variant wrap-anywhere">
              {t('supportPage.help.noFaqs', { query })}
            </p>
          )}
        </section>

        <section className="flex flex-col items-center gap-4 rounded-2xl bg-primary/10 p-5 text-center sm:flex-row sm:text-left">
          <Icon name="support_agent" size={40} className="text-primary" />
          <div className="flex-1">
            <h2 className="text-lg font-semibold">{t('supportPage.help.contactTitle')}</h2>
            <p className="text-sm text-on-surface-variant">{t('supportPage.help.contactText')}</p>
          </div>
          <PrimaryButton
            icon="arrow_forward"
            onClick={() => void navigate('/support/select')}
            className="sm:w-auto"
          >
            {t('helpCenter.contactSupport')}
          </PrimaryButton>
        </section>
      </main>
      {guide && <GuideModal guide={guide} onClose={close} />}
    </>
  );
}

/**
 * The count arrives as a finished, translated text. Its status role makes it a live region, so
 * screen readers can announce the new number while the search narrows the list and focus stays in
 * the field.
 */
function Head({ icon, title, count }: Record<'icon' | 'title' | 'count', string>) {
  return (
    <div className="flex flex-wrap items-center gap-x-2">
      <Icon name={icon} size={22} className="text-primary" />
      <h2 className="flex-1 font-semibold">{title}</h2>
      <span role="status" className="shrink-0 text-sm text-on-surface-variant">
        {count}
      </span>
    </div>
  );
}

/**
 * The button is a size container, so its parts react to the card's own width and not to the
 * screen's: the chevron hides below 14rem and the icon tile below 10rem. At 12rem the tile is
 * still there and the chevron is gone. Such a container takes no width from its content, so the
 * width has to come from the grid cell.
 */
function GuideCard({ card, onPress }: { card: HelpGuide; onPress: () => void }) {
  // Spans stand in for headings and paragraphs because a button may hold phrasing content only.
  // min-w-0 lets the text column shrink below its longest word's width, so the icons keep their
  // room.
  return (
    <button
      type="button"
      onClick={onPress}
      className="control-card @container flex items-center gap-3 p-4 text-left transition hover:bg-surface-container-low active:scale-[0.99]"
    >
      <span className="flex size-12 shrink-0 items-center justify-center rounded-xl bg-primary/10 text-primary @max-[10rem]:hidden">
        <Icon name={card.icon} />
      </span>
      <span className="min-w-0 flex-1">
        <span className="block font-semibold">{card.title}</span>
        <span className="line-clamp-2 text-sm text-on-surface-variant">{card.description}</span>
      </span>
      <Icon name="chevron_right" className="text-on-surface-variant @max-[14rem]:hidden" />
    </button>
  );
}
