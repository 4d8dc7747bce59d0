import type { ReactNode } from 'react';
import { Icon } from './Icon';
import { IconTile } from './IconTile';

interface SettingsCardProps {
  icon?: string;
  title?: ReactNode;
  /** For what can't be undone. */
  danger?: boolean;
  children: ReactNode;
}

/** A titled card of settings; its rows are divided by thin lines. */
export function SettingsCard({ icon, title, danger = false, children }: SettingsCardProps) {
  return (
    <section>
      {title && (
        <h2
          className={`mb-2 flex items-center gap-1.5 px-1 text-sm font-semibold ${danger ? 'text-error' : 'text-on-surface-variant'}`}
        >
          {icon && <Icon name={icon} size={18} />}
          {title}
        </h2>
      )}
      <div
        className={`divide-y divide-outline-variant/60 overflow-hidden rounded-2xl border bg-surface ${danger ? 'border-error/40' : 'border-outline-variant/60'}`}
      >
        {children}
      </div>
    </section>
  );
}

interface SettingsRowProps {
  icon?: string;
  title: ReactNode;
  description?: ReactNode;
  /** Makes the whole row a button. */
  onPress?: () => void;
  danger?: boolean;
  disabled?: boolean;
  /** At the right: a switch, the present value, a button. A row that can be pressed shows an arrow instead. */
  children?: ReactNode;
}

export function SettingsRow({
  icon,
  title,
  description,
  onPress,
  danger = false,
  disabled,
  children,
}: SettingsRowProps) {
  const content = (
    <>
      {icon && (
        <IconTile
          icon={icon}
          color={danger ? 'bg-error/10 text-error' : undefined}
          className="@max-[12rem]:hidden"
        />
      )}
      {/* What stands at the right moves below the text before a word would have to break. */}
      <span className="flex min-w-0 flex-1 flex-wrap items-center justify-end gap-x-3 gap-y-2">
        <span className="max-w-full flex-1">
          <span
            className={`block text-[min(1rem,11cqw)] font-medium ${danger ? 'text-error' : ''}`}
          >
            {title}
          </span>
          {description && (
            <span className="block text-[min(0.875rem,10cqw)] leading-[calc(10/7)] text-on-surface-variant">
              {description}
            </span>
          )}
        </span>
        {children}
      </span>
      {onPress && children == null && (
        <Icon
          name="chevron_right"
          size={22}
          className="text-on-surface-variant @max-[12rem]:hidden"
        />
      )}
    </>
  );
  const classes = '@container flex min-h-16 w-full items-center gap-3 px-4 py-3 text-left';
  if (!onPress) return <div className={classes}>{content}</div>;
  return (
    <button
      type="button"
      onClick={onPress}
      disabled={disabled}
      className={`${classes} -outline-offset-2 transition-colors hover:bg-surface-container disabled:opacity-50`}
    >
      {content}
    </button>
  );
}
