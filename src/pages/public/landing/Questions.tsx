/*
 * Lists common questions with answers that unfold. Everything starts closed in the markup, and
 * toggleAnswer in `life.ts` opens and closes by changing aria-expanded and `hidden` directly in
 * the DOM. React holds no state for this.
 */
import { Icon } from '@/ui/Icon';

/**
 * The question text is the React key and has to be unique. The position in the list yields the
 * answer's id: the first is 'answer-0'.
 */
const questions = [
  {
    question: '¿Funciona sin conexión a internet?',
    answer:
      'Sí. Puedes seguir anotando tus gastos, tu rutina del gimnasio y tus recetas, y todo se sincroniza cuando vuelve la conexión.',
  },
  {
    question: '¿Puedo usarla en mi teléfono y en mi computadora?',
    answer:
      'Sí. Funciona en tu teléfono Android, en tu computadora con Windows o Mac y en cualquier navegador.',
  },
  {
    question: '¿Mis datos están seguros y son privados?',
    answer:
      'Sí. Tus datos son solo tuyos: nunca los vendemos ni te mostramos publicidad, y puedes descargar una copia de tus registros principales cuando quieras.',
  },
];

/**
 * toggleAnswer finds the questions by aria-expanded and the answer by the id in aria-controls, so
 * button and paragraph must agree on it. aria-expanded has to be written out as false, since a
 * question opens only if the attribute reads 'false'. If the first is open and the second is
 * pressed, the first turns to 'false' and its answer is hidden, while the second opens.
 */
export function Questions() {
  return (
    <section id="faq" className="landing-later mx-auto max-w-3xl scroll-mt-20 px-4 py-16 sm:py-24">
      <h2 className="text-center text-3xl font-bold tracking-tight sm:text-5xl">
        Preguntas Rápidas
      </h2>
      <div className="mt-12 space-y-3">
        {questions.map(({ question, answer }, place) => (
          <div
            key={question}
            className="rounded-2xl border border-outline-variant/60 bg-surface transition-colors"
          >
            <h3>
              <button
                type="button"
                aria-expanded={false}
                aria-controls={`answer-${place}`}
                className="landing-question flex min-h-16 w-full items-center justify-between gap-4 px-5 py-4 text-left text-[min(1.125rem,8vw)] font-bold sm:px-6"
              >
                {question}
                <Icon name="expand_more" className="text-on-surface-variant transition-transform" />
              </button>
            </h3>
            <p
              id={`answer-${place}`}
              hidden
              className="animate-fade-in px-5 pb-5 leading-relaxed text-on-surface-variant sm:px-6"
            >
              {answer}
            </p>
          </div>
        ))}
      </div>
    </section>
  );
}
