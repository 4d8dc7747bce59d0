export interface Chime {
  /** In Hz, played one after the other. */
  notes: readonly number[];
  wave?: OscillatorType;
  volume?: number;
  /** Seconds from the start of one note to the start of the next. */
  gap?: number;
  /** Seconds in which a note swells. */
  attack?: number;
  /** Seconds until a note has faded. */
  length?: number;
}

let context: AudioContext | undefined;
let isWaking = false;

/**
 * Call it when a screen with a timer opens. The first `AudioContext` freezes the page until the browser
 * has started its audio service, for up to half a second; listing the devices starts it in the background.
 */
export function wakeSound() {
  if (context || isWaking || !navigator.mediaDevices) return;
  isWaking = true;
  const done = () => {
    isWaking = false;
  };
  navigator.mediaDevices.enumerateDevices().then(done, done);
}

/** Call it in the press that starts a timer: browsers allow sound later only if it began with a gesture. */
export function prepareSound() {
  if (!isWaking) openContext();
}

function openContext() {
  try {
    context ??= new AudioContext();
    if (context.state !== 'running') context.resume().catch(() => {});
  } catch {
    // The device has no audio.
  }
}

/** Does nothing on a device that has no audio. */
export function playChime(chime: Chime = { notes: [880] }) {
  const { notes, wave = 'sine', volume = 0.2, gap = 0.15, attack = 0.01, length = 0.5 } = chime;
  openContext();
  if (!context) return;
  for (const [index, frequency] of notes.entries()) {
    const start = context.currentTime + index * gap;
    const oscillator = context.createOscillator();
    const stage = context.createGain();
    oscillator.type = wave;
    oscillator.frequency.value = frequency;
    stage.gain.setValueAtTime(0.001, start);
    stage.gain.exponentialRampToValueAtTime(volume, start + attack);
    stage.gain.exponentialRampToValueAtTime(0.0001, start + length);
    oscillator.connect(stage).connect(context.destination);
    oscillator.start(start);
    oscillator.stop(start + length);
  }
}
