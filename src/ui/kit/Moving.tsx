/*
 * Shows the controls that move or change with time. Both rows of tabs share one `tab`, so a press
 * in either moves both, though only the first has a panel. The countdown drives the ring, its text
 * and the button that starts or pauses it, and the menu reaches into two neighbours: it resets the
 * countdown and clears the chosen file.
 */
import { useState } from 'react';
import { formatCountdown, formatFileSize } from '@/core/formats';
import { playChime, prepareSound } from '@/core/platform/sound';
import { Disclosure } from '../Collapse';
import { FileChooser } from '../FileChooser';
import { IconButton } from '../IconButton';
import { Menu } from '../Menu';
import { PrimaryButton } from '../PrimaryButton';
import { ProgressBar, ProgressRing } from '../Progress';
import { Swap } from '../Swap';
import { Tabs } from '../Tabs';
import { useCountdown, useNow, useToday } from '../useClock';

/**
 * `as const` keeps the values as literals, from which the type of `tab` is derived; without it any
 * string would pass. The three entries show a tab with an icon, one with a badge and a plain one.
 */
const TABS = [
  { value: 'Hoy', label: 'Hoy', icon: 'today' },
  { value: 'Semana', label: 'Semana', badge: 3 },
  { value: 'Historial', label: 'Historial' },
] as const;

/**
 * Used for the countdown, for its restart and as the maximum of the ring, which is therefore full
 * at 10 seconds left and half full at 5.
 */
const SECONDS = 10;

export function Moving() {
  const [tab, setTab] = useState<(typeof TABS)[number]['value']>('Hoy');
  const [liked, setLiked] = useState(false);
  // Undefined until a file is chosen; the button then shows its name and size instead of the
  // invitation to choose.
  const [file, setFile] = useState<File>();
  // The chime is the callback for the end of the countdown, so it isn't played on a pause.
  const timer = useCountdown(SECONDS, playChime);
  const today = useToday();
  const now = useNow();
  const start = () => {
    // Has to happen within the press: browsers can refuse sound that no user gesture has allowed,
    // and the chime itself comes later, from a timer.
    prepareSound();
    // A countdown that has run out starts again from 10. One paused at 4 gets `undefined` and goes
    // on from 4.
    timer.start(timer.secondsLeft === 0 ? SECONDS : undefined);
  };
  return (
    <div className="grid grid-cols-1 items-start gap-4 md:grid-cols-2">
      <div className="space-y-4">
        <Tabs label="Vista" tabs={TABS} value={tab} onChange={setTab}>
          <Swap id={tab} className="stagger space-y-2">
            {[25, 60, 100].map((percent) => (
              <div key={percent} className="control-card space-y-2 p-4">
                <p>{tab}</p>
                <ProgressBar label={tab} value={percent} />
              </div>
            ))}
          </Swap>
        </Tabs>
        <Tabs variant="underline" label="Vista" tabs={TABS} value={tab} onChange={setTab} />
      </div>
      <div className="space-y-4">
        <div className="flex flex-wrap items-center gap-3">
          <ProgressRing label="Descanso" value={timer.secondsLeft} max={SECONDS} size={80}>
            {formatCountdown(timer.secondsLeft)}
          </ProgressRing>
          <IconButton
            variant="filled"
            icon={timer.isRunning ? 'pause' : 'play_arrow'}
            label={timer.isRunning ? 'Pausar' : 'Iniciar'}
            onPress={timer.isRunning ? timer.pause : start}
          />
          <IconButton
            variant="tonal"
            icon="favorite"
            label="Favorito"
            pressed={liked}
            onPress={() => setLiked(!liked)}
          />
          <Menu
            label="Opciones"
            items={[
              { label: 'Reiniciar', icon: 'refresh', onPress: timer.reset },
              { label: 'Editar', icon: 'edit', disabled: true, onPress: () => {} },
              {
                label: 'Quitar archivo',
                icon: 'delete',
                danger: true,
                // Clears the state of this component, which brings back the text "Elegir archivo".
                onPress: () => setFile(undefined),
              },
            ]}
          />
        </div>
        <Disclosure title="Fecha y hora" className="control-card px-4 py-1">
          <p className="pb-3">
            {today}, {now.toLocaleTimeString([], { timeStyle: 'short' })}
          </p>
        </Disclosure>
        <FileChooser onChoose={(chosen) => setFile(chosen)}>
          {(choose) => (
            <PrimaryButton variant="secondary" icon="upload_file" onClick={choose}>
              {file ? `${file.name} (${formatFileSize(file.size)})` : 'Elegir archivo'}
            </PrimaryButton>
          )}
        </FileChooser>
      </div>
    </div>
  );
}
