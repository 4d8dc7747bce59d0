/*
 * Draws a task's check box with its text, struck through once completed; it keeps no state, so the
 * tick follows the task passed in.
 */
import { Checkbox } from '@/ui/Checkbox';
import type { ProjectTask } from '../rules/projects';

export function TaskCheck({ task, onToggle }: { task: ProjectTask; onToggle: () => void }) {
  return (
    <Checkbox
      checked={task.completed}
      onChange={onToggle}
      className="max-w-full flex-1 basis-28 *:accent-success"
    >
      <span
        className={`min-w-0 py-1 ${task.completed ? 'line-through' : 'font-medium text-on-surface'}`}
      >
        {task.text}
      </span>
    </Checkbox>
  );
}
