import { type ReactNode, useRef } from 'react';

interface FileChooserProps {
  accept?: string;
  multiple?: boolean;
  /** Not called when the choice is cancelled. */
  onChoose: (...files: [File, ...File[]]) => unknown;
  /** Renders the button that opens the device's chooser. */
  children: (choose: () => void) => ReactNode;
}

export function FileChooser({ accept, multiple, onChoose, children }: FileChooserProps) {
  const input = useRef<HTMLInputElement>(null);
  return (
    <>
      <input
        ref={input}
        hidden
        type="file"
        accept={accept}
        multiple={multiple}
        onChange={({ target }) => {
          const [first, ...others] = target.files ?? [];
          // Otherwise choosing the same file again would be no change.
          target.value = '';
          if (first) onChoose(first, ...others);
        }}
      />
      {children(() => input.current?.click())}
    </>
  );
}
