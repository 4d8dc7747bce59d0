/*
 * Plays short test tones through the browser's Web Audio API and tells the staff member whether
 * that worked. `player` binds a sound to its toast and returns the function to call on a press;
 * each call opens its own audio context, schedules the notes on that context's clock and returns
 * without waiting. Presses share no state, so their sounds may overlap.
 */
import { errorText } from '@/ui/Field';
import { showStaffError, showSuccess } from '../shared/feedback';

interface Sound {
  wave: OscillatorType;
  /** In Hz, one starting shortly after the other. */
  notes: number[];
  /** The frequency that each note falls to. */
  fallsTo?: number;
  gain: number;
  seconds: number;
}

const NOTE_GAP = 0.08;

/** Unlike `playChime` it throws where there is no sound: finding that out is its purpose. */
async function synthesize({ wave, notes, fallsTo, gain, seconds }: Sound) {
  if (!globalThis.AudioContext) throw new Error('Web Audio API no disponible');
  const context = new AudioContext();
  // A browser may hold a new context suspended until the user has interacted with the page, and
  // its clock stands still until then.
  if (context.state === 'suspended') await context.resume();
  for (const [index, frequency] of notes.entries()) {
    // Notes overlap: three notes of 0.3 s start at 0, 0.08 and 0.16 s, and the last ends at 0.46
    // s.
    const start = context.currentTime + index * NOTE_GAP;
    const oscillator = new OscillatorNode(context, { type: wave });
    const stage = new GainNode(context);
    oscillator.frequency.setValueAtTime(frequency, start);
    if (fallsTo) oscillator.frequency.exponentialRampToValueAtTime(fallsTo, start + seconds);
    // An exponential ramp can't reach 0, so the note fades to 0.001. Stopping at full gain would
    // be heard as a click.
    stage.gain.setValueAtTime(gain, start).exponentialRampToValueAtTime(0.001, start + seconds);
    oscillator.connect(stage).connect(context.destination);
    oscillator.start(start);
    oscillator.stop(start + seconds);
    // The notes are equally long, so the last to start is the last to end. Closing the context any
    // earlier would cut it off.
    if (index === notes.length - 1) oscillator.onended = () => void context.close();
  }
}

/**
 * The success toast comes once the notes are scheduled, not once they have been heard.
 */
const player = (sound: Sound, message: string, icon: string) => () =>
  void synthesize(sound).then(
    () => showSuccess(message, icon),
    (error) => {
      console.error('Web Audio API error:', error);
      showStaffError(`Error al reproducir audio: ${errorText(error)}`);
    },
  );

export const playRestBeep = player(
  { wave: 'sine', notes: [880], gain: 0.3, seconds: 0.5 },
  'Alerta sonora de descanso (Web Audio Beep A5) emitida',
  'volume_up',
);

export const playSuccessChord = player(
  { wave: 'sine', notes: [523.25, 659.25, 783.99], gain: 0.2, seconds: 0.3 },
  '✨ Acorde de éxito ejecutado',
  'music_note',
);

export const playAlertTone = player(
  { wave: 'sawtooth', notes: [440], fallsTo: 220, gain: 0.25, seconds: 0.35 },
  '⚠️ Tono de alerta ejecutado',
  'warning',
);
