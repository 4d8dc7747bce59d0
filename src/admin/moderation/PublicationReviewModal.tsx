/*
 * Shows one publication in detail so that staff can decide on it, with three tabbed sections above
 * a footer for feedback and decisions. The chosen tab and the feedback are state of the modal, not
 * of the sections, so changing tabs keeps what was typed. The modal sends nothing itself: it hands
 * the publication, the action and the feedback to onAction and leaves confirming, writing and
 * closing after success to its caller.
 */
import { type ReactNode, useState } from 'react';
import { isSafeHttpUrl } from '@/core/security';
import { type Translate, useTranslation } from '@/core/texts';
import {
  type Moderation,
  type PublicRecipe,
  translateDifficulty,
  translateRecipeCategory,
  translateRecipeTag,
} from '@/modules/recipes';
import { Sheet, type SheetProps } from '@/ui/Sheet';
import { Tabs } from '@/ui/Tabs';
import { TextInput } from '@/ui/TextInput';
import { Facts } from '../shared/layout';
import { Chip, Notice } from '../shared/tones';
import { ModerationButtons, PublicationCounts } from './publicationParts';

/**
 * The feedback passed to onAction is a string in each case, and an empty one when nothing was
 * typed, unlike a decision made in a queue row, which has no feedback at all.
 */
interface PublicationReviewModalProps extends SheetProps {
  pub: PublicRecipe;
  isSubmitting: boolean;
  onAction: (pub: PublicRecipe, action: Moderation['action'], feedback: string) => void;
}

/**
 * Drives both the tab bar and the content below it, so a new section needs just one entry here.
 * The components are defined further down, which works because function declarations are hoisted;
 * as const arrow functions they would throw when this module loads.
 */
const SECTIONS = [
  { value: 'overview', label: 'admin.moderation.reviewOverview', Content: Overview },
  { value: 'ingredients', label: 'recipes.tabIngredients', Content: Ingredients },
  { value: 'preparation', label: 'recipes.tabPreparation', Content: Preparation },
] as const;

/**
 * The cast only satisfies the type of the text key and has no effect at run time: a publication
 * with status 'approved' looks up 'myPublications.status.approved'. So each status that can occur
 * needs a text under that prefix, which the compiler won't check here.
 */
const statusWord = (t: Translate, { status }: PublicRecipe) =>
  t(`myPublications.status.${status as 'pending'}`);

/**
 * The feedback starts empty because the tab mounts this modal only while a publication is under
 * review. Nothing here resets it when pub changes in place, so a caller that swaps publications
 * should remount the modal.
 */
export function PublicationReviewModal({
  pub,
  isSubmitting,
  onAction,
  onClose,
}: PublicationReviewModalProps) {
  const { t } = useTranslation();
  // Inferred as a plain string rather than as one of the three section names, which is why the
  // lookup below needs a fallback.
  const [section, setSection] = useState('overview');
  const [feedback, setFeedback] = useState('');
  // An unknown section falls back to the first entry, the overview. The capital letter in Content
  // matters: JSX treats a lower-case name as an HTML tag, not as a component.
  const { Content } = SECTIONS.find(({ value }) => value === section) ?? SECTIONS[0];
  return (
    <Sheet wide tall title={t('admin.moderation.reviewTitle')} onClose={onClose}>
      {pub.imageUrl && (
        <img src={pub.imageUrl} alt="" className="h-48 w-full rounded-2xl object-cover" />
      )}
      <div className="space-y-1">
        <h3 className="text-lg font-semibold">{pub.title}</h3>
        <p className="text-sm text-on-surface-variant">
          {t('admin.moderation.reviewAuthor')}: {pub.author_name} ·{' '}
          {new Date(pub.created_at).toLocaleString()}
        </p>
        <div className="flex flex-wrap gap-1">
          <Chip tone="primary">{statusWord(t, pub)}</Chip>
          <PublicationCounts pub={pub} />
        </div>
      </div>
      <Tabs
        label={t('admin.moderation.reviewTitle')}
        tabs={SECTIONS.map(({ value, label }) => ({ value, label: t(label) }))}
        value={section}
        onChange={setSection}
      >
        <div className="space-y-4">
          <Content pub={pub} />
        </div>
      </Tabs>
      <div data-footer className="space-y-3">
        <TextInput
          label={t('adminPage.moderation.feedback')}
          placeholder={t('adminPage.moderation.feedbackPlaceholder')}
          value={feedback}
          onChange={(event) => setFeedback(event.target.value)}
        />
        <ModerationButtons
          disabled={isSubmitting}
          removeLabel={t('adminPage.moderation.removeForGood')}
          onAction={(action) => onAction(pub, action, feedback)}
        />
      </div>
    </Sheet>
  );
}

/**
 * The pre-wrap style is inherited by the children, so line breaks typed into a description, a note
 * or a step stay visible instead of collapsing into one paragraph.
 */
function Block({ title, children }: { title: string; children: ReactNode }) {
  return (
    <section className="space-y-2 text-sm whitespace-pre-wrap">
      <h4 className="font-semibold">{title}</h4>
      {children}
    </section>
  );
}

/**
 * Lists the general facts in each case, but leaves out the blocks for description, notes, video
 * and tags when the publication has none, so no heading stands over an empty block.
 */
function Overview({ pub }: { pub: PublicRecipe }) {
  const { t } = useTranslation();
  // The address becomes a link only if isSafeHttpUrl accepts it. Otherwise the same text is shown
  // but can't be clicked, so staff still see what was submitted. Keep that check in front of the
  // href, since the value comes from the publication.
  const video = pub.video_url;
  return (
    <>
      <Block title={t('admin.moderation.reviewGeneral')}>
        <Facts
          facts={[
            [t('admin.moderation.reviewCategory'), translateRecipeCategory(t, pub.category)],
            [t('recipes.prepTime'), pub.prep_time],
            [t('recipes.difficulty'), translateDifficulty(t, pub.difficulty)],
            [t('adminPage.moderation.servings'), pub.servings],
            [t('recipes.macroKcal'), pub.macros.calories],
            [t('adminPage.moderation.protein'), pub.macros.protein],
            [t('adminPage.moderation.carbs'), pub.macros.carbs],
            [t('admin.moderation.reviewStatus'), statusWord(t, pub)],
          ]}
        />
      </Block>
      {pub.description && <Block title={t('recipes.description')}>{pub.description}</Block>}
      {pub.notes && (
        <Block title={t('recipes.notes')}>
          <Notice tone="amber">{pub.notes}</Notice>
        </Block>
      )}
      {video && (
        <Block title={t('admin.moderation.reviewVideo')}>
          <Notice icon="play_circle">
            {isSafeHttpUrl(video) ? (
              <a href={video} target="_blank" rel="noopener noreferrer" className="underline">
                {video}
              </a>
            ) : (
              video
            )}
          </Notice>
        </Block>
      )}
      {pub.tags.length > 0 && (
        <Block title={t('recipes.tagsTitle')}>
          <div className="flex flex-wrap gap-1">
            {pub.tags.map((tag) => (
              <Chip key={tag}>{translateRecipeTag(t, tag)}</Chip>
            ))}
          </div>
        </Block>
      )}
    </>
  );
}

/**
 * Keys are positions, not names, because a recipe may list the same ingredient twice: two lines of
 * salt at the top get the keys 0 and 1, where their names would collide. Positions are good enough
 * as these lines hold no state and can't be reordered here.
 */
function Ingredients({ pub }: { pub: PublicRecipe }) {
  const { t } = useTranslation();
  return (
    <Block title={t('recipes.tabIngredients')}>
      {pub.ingredients.length === 0 && t('recipes.noIngredients')}
      {[...pub.ingredients.entries()].map(([position, { name, amount }]) => (
        <p key={position} className="flex justify-between gap-3 wrap-anywhere">
          {name}
          <span className="text-on-surface-variant">{amount}</span>
        </p>
      ))}
    </Block>
  );
}

/**
 * The ordered list numbers the steps, so the order of prep_steps is what the reader sees, and only
 * the instruction of a step is used. Positions serve as keys, as two steps may have the same
 * wording. Without steps a sentence appears above a list that stays empty.
 */
function Preparation({ pub }: { pub: PublicRecipe }) {
  const { t } = useTranslation();
  return (
    <Block title={t('recipes.tabPreparation')}>
      {pub.prep_steps.length === 0 && t('recipes.noSteps')}
      <ol className="list-decimal space-y-2 pl-6">
        {[...pub.prep_steps.entries()].map(([position, { instruction }]) => (
          <li key={position}>{instruction}</li>
        ))}
      </ol>
    </Block>
  );
}
