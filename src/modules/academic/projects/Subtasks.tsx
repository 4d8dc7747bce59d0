/*
 * Shows a project's subtasks behind a filter of all, pending or done, with a checkbox and a remove
 * button on each row and a form for adding more. The rows are derived from the `project` prop on
 * each render and no copy is kept here, so an add, toggle or removal appears when the parent
 * passes an updated project. Failures of the three mutations end in one shared notice, and a
 * failed add also gives its text back to the form.
 */
import { type FormEvent, useRef, useState } from 'react';
import { randomUuid } from '@/core/ids';
import { showFailure } from '@/core/notices/failure';
import { useTranslation } from '@/core/texts';
import { Checkbox } from '@/ui/Checkbox';
import { FilterChip } from '@/ui/FilterChip';
import { IconButton } from '@/ui/IconButton';
import { ignoreSecondPress } from '@/ui/ignoreSecondPress';
import { TextInput } from '@/ui/TextInput';
import { type Project, useAddSubtask, useDeleteSubtask, useToggleSubtask } from '../data/projects';
import { Note, Section } from '../shared/Section';

const FILTERS = ['all', 'pending', 'done'] as const;

export function Subtasks({ project }: { project: Project }) {
  const { t } = useTranslation();
  const add = useAddSubtask();
  const toggle = useToggleSubtask();
  const remove = useDeleteSubtask();
  const [filter, setFilter] = useState<(typeof FILTERS)[number]>('all');
  const [text, setText] = useState('');
  // The last title that failed to save, with the id it was sent under. It is a ref because nothing
  // on screen depends on it. A later failure replaces the earlier one, so just one title is
  // remembered.
  const failed = useRef<{ id: string; title: string }>(undefined);

  // For 'done' the right side is true and for 'pending' it is false, so one comparison serves both
  // filters; 'all' skips it.
  const shown = project.subtasks.filter(
    (subtask) => filter === 'all' || subtask.is_completed === (filter === 'done'),
  );
  const report = (error: unknown) => showFailure(t('academicPage.project.subtaskFailed'), error);
  const submit = (event: FormEvent) => {
    event.preventDefault();
    const title = text.trim();
    if (!title) return;
    // The field empties before the request settles, so the next subtask can be typed while this
    // one is being saved.
    setText('');
    // Sending the same title again after a failure reuses its id, so both attempts name one
    // subtask. If "Read" failed and "Write" is sent next, the titles differ and "Write" gets a new
    // id.
    const id = failed.current?.title === title ? failed.current.id : randomUuid();
    failed.current = undefined;
    add.mutateAsync({ id, project_id: project.id, title }).catch((error) => {
      failed.current = { id, title };
      // Reads the field as it stands when the failure arrives. If it is still empty, the failed
      // title returns; if the user has begun another one, that text stays.
      setText((typed) => typed || title);
      report(error);
    });
  };

  return (
    <Section framed icon="checklist" title={t('academic.subtasks')} counts={[shown.length]}>
      <div className="flex flex-wrap gap-2">
        {FILTERS.map((one) => (
          <FilterChip
            key={one}
            label={t(`academic.${one}`)}
            active={one === filter}
            onPress={() => setFilter(one)}
          />
        ))}
      </div>
      {shown.length === 0 && filter !== 'all' && (
        <Note>{t(`academic.noSubtasks${filter === 'done' ? 'Completed' : 'Pending'}`)}</Note>
      )}
      <ul className="empty:hidden">
        {shown.map((subtask) => (
          <li key={subtask.id} className="flex items-center">
            <Checkbox
              checked={subtask.is_completed}
              onChange={() => void toggle.mutateAsync(subtask).catch(report)}
              className="min-w-0 flex-1"
            >
              <span
                className={`min-w-0 ${subtask.is_completed ? 'line-through' : 'text-on-surface'}`}
              >
                {subtask.title}
              </span>
            </Checkbox>
            <IconButton
              icon="close"
              size={18}
              label={t('academicPage.removeNamed', { name: subtask.title })}
              onPress={() => void remove.mutateAsync(subtask).catch(report)}
              onClickCapture={ignoreSecondPress}
            />
          </li>
        ))}
      </ul>
      <form noValidate onSubmit={submit} className="flex items-center gap-2">
        <TextInput
          aria-label={t('academic.addNewSubtask')}
          placeholder={t('academic.addNewSubtask')}
          enterKeyHint="done"
          value={text}
          onChange={(event) => setText(event.target.value)}
        />
        <IconButton
          type="submit"
          icon="add"
          variant="filled"
          label={t('common.add')}
          disabled={!text.trim()}
          onPress={() => {}}
        />
      </form>
    </Section>
  );
}
