import type { Dispatch, KeyboardEvent, SetStateAction } from 'react';
import { useTranslation } from '@/core/texts';
import { IconButton } from '@/ui/IconButton';
import { TextInput } from '@/ui/TextInput';
import { cutText } from '../rules/vocabulary';

/** Keeps Enter from pressing the save button of the form around the field. */
export const onEnter = (run: () => void) => (event: KeyboardEvent) => {
  if (event.key !== 'Enter' || event.nativeEvent.isComposing) return;
  event.preventDefault();
  run();
};

interface TaskEntryProps {
  placeholder: string;
  text: string;
  setText: Dispatch<SetStateAction<string>>;
  /** False means that the task wasn't saved. */
  onAdd: (text: string) => boolean | Promise<boolean>;
}

/** Empties at once, for the next task, and gets the text back if it couldn't be saved. */
export function TaskEntry({ placeholder, text, setText, onAdd }: TaskEntryProps) {
  const { t } = useTranslation();
  async function add() {
    const title = cutText(text);
    if (!title) return;
    setText('');
    if (!(await onAdd(title))) setText((typedSince) => `${title} ${typedSince}`.trim());
  }
  return (
    <div className="flex items-center gap-2">
      <TextInput
        aria-label={placeholder}
        placeholder={placeholder}
        enterKeyHint="enter"
        value={text}
        onChange={(event) => setText(event.target.value)}
        onKeyDown={onEnter(add)}
      />
      <IconButton icon="add" variant="tonal" label={t('projects.addTask')} onPress={add} />
    </div>
  );
}
