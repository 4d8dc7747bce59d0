/*
 * Shows the closing message of a conversation and asks for one to five stars, with an optional
 * comment. A click on a star only sets local state; that makes the text field and the submit
 * button appear, and submitting the form sends both values together. Once `chat.rating` is set, it
 * takes precedence over the local choice: the stars are disabled, the fields disappear and the
 * question turns into thanks.
 */
import { type FormEvent, useState } from 'react';
import { showError } from '@/core/notices/toast';
import { useTranslation } from '@/core/texts';
import { Icon } from '@/ui/Icon';
import { PrimaryButton } from '@/ui/PrimaryButton';
import { TextInput } from '@/ui/TextInput';
import { useRunOnce } from '@/ui/useRunOnce';
import { useRateConversation } from '../data/conversation';
import { type Conversation, kindOf } from '../rules/conversations';

const STARS = [1, 2, 3, 4, 5];
/** What the database takes. */
const MAX_COMMENT_LENGTH = 5000;

export function RatingCard({ chat }: { chat: Conversation }) {
  const { t } = useTranslation();
  const rate = useRateConversation(chat.id);
  const [chosen, setChosen] = useState(0);
  // Zero means that the pointer is on no star, which lets `filled` fall through to the clicked
  // one.
  const [pointedAt, setPointedAt] = useState(0);
  const [comment, setComment] = useState('');
  const { run, isRunning } = useRunOnce(() => showError(t('supportPage.rating.failed')));
  const isRated = Boolean(chat.rating);
  // The first value that isn't zero wins: stored rating, then pointer, then click. With 2 chosen
  // and the pointer on 4, four stars are filled; when the pointer leaves, it is two again. After
  // rating, pointing changes nothing.
  const filled = chat.rating || pointedAt || chosen;

  function handleSubmitRating(event: FormEvent) {
    event.preventDefault();
    // `mutateAsync` returns a promise, so `run` can follow the request to its end. `chosen` is 1
    // to 5 here, because the submit button is only rendered above zero.
    void run(() => rate.mutateAsync({ stars: chosen, comment }));
  }

  return (
    <form onSubmit={handleSubmitRating} className="mx-auto max-w-sm space-y-2 py-1 text-center">
      <div role="status">
        <p className="text-sm text-on-surface-variant">
          {t(kindOf(chat) === 'ticket' ? 'support.ticketClosedMsg' : 'support.chatClosedMsg')}
        </p>
        <p className="font-semibold">
          {t(isRated ? 'supportPage.rating.thanks' : 'supportPage.rating.question')}
        </p>
      </div>
      <div className="flex justify-center">
        {STARS.map((n) => (
          <button
            key={n}
            type="button"
            aria-label={t('supportPage.rating.stars', { n })}
            aria-pressed={n === (chat.rating || chosen)}
            disabled={isRated || isRunning}
            onClick={() => setChosen(n)}
            onPointerEnter={() => setPointedAt(n)}
            onPointerLeave={() => setPointedAt(0)}
            className="flex size-11 items-center justify-center rounded-full text-[#c98200] transition dark:text-amber-500 enabled:hover:scale-110"
          >
            <Icon name={n <= filled ? 'star' : 'star_border'} filled={n <= filled} size={32} />
          </button>
        ))}
      </div>
      {!isRated && chosen > 0 && (
        <>
          <TextInput
            aria-label={t('supportPage.rating.comment')}
            placeholder={t('supportPage.rating.comment')}
            value={comment}
            onChange={(event) => setComment(event.target.value)}
            maxLength={MAX_COMMENT_LENGTH}
          />
          <PrimaryButton
            type="submit"
            loading={isRunning}
            loadingText={t('supportPage.rating.sending')}
          >
            {t('supportPage.rating.submit')}
          </PrimaryButton>
        </>
      )}
    </form>
  );
}
