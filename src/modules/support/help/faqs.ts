/**
 * Holds the help questions and their answers as a fixed Spanish list that code elsewhere can
 * import. Each entry is plain data: nothing here calls a service, reads a setting or goes through
 * the text catalogues. The answers describe limits and screens that other modules implement, such
 * as a download link that lasts one hour, so a change of behaviour there has to be carried over
 * here by hand.
 */
export interface HelpFaq {
  id: string;
  /**
   * Free text rather than a union type, so a misspelled category still compiles.
   */
  category: string;
  question: string;
  answer: string;
}

/**
 * The eight ids differ from one another, and a new entry needs its own. Words between « and » name
 * labels on the screens, so a renamed label leaves its answer outdated. The worked average in
 * `faq-gpa` must stay correct when edited: 4,0 × 30 + 3,0 × 20 = 180, divided by the 50 graded
 * points, gives 3,6.
 */
export const helpFaqs: HelpFaq[] = [
  {
    id: 'faq-sync',
    category: 'Datos',
    question: '¿Mis datos están seguros y se sincronizan entre dispositivos?',
    answer:
      'Tus registros se guardan en tu cuenta y los ves en cualquier dispositivo donde inicies sesión. Otros usuarios solo ven lo que tú compartes o publicas, y puedes añadir la «Verificación en Dos Pasos» en Configuración.',
  },
  {
    id: 'faq-offline',
    category: 'Conexión',
    question: '¿Puedo usar Corvelle sin conexión?',
    answer:
      'Sí: ves lo que ya se cargó en tu dispositivo, y muchos cambios se guardan en él y se envían al volver la conexión. Necesitan internet los archivos, las invitaciones, las subtareas de los trabajos académicos, el plan de comidas, los registros del ciclo, el diario y los hábitos de Autocuidado, la comunidad, la generación de rutinas, la búsqueda y el soporte.',
  },
  {
    id: 'faq-gpa',
    category: 'Académico',
    question: '¿Cómo se calcula mi promedio ponderado?',
    answer:
      'Cada nota se multiplica por su porcentaje, y la suma se divide entre el total de los porcentajes ya calificados. Por ejemplo, un 4,0 que vale 30% y un 3,0 que vale 20% dan un promedio de 3,6. Los cortes sin nota no cuentan; un 0 sí es una nota.',
  },
  {
    id: 'faq-security',
    category: 'Archivos',
    question: '¿Cómo funcionan las descargas de archivos y recursos?',
    answer:
      'Los archivos de tus asignaturas se guardan en un espacio privado. Al tocar uno se crea un enlace de descarga temporal, que caduca en una hora.',
  },
  {
    id: 'faq-recurring',
    category: 'Finanzas',
    question: '¿Cómo registro un pago recurrente?',
    answer:
      'En Configuración, abre «Finanzas» y toca «Añadir» en «Transacciones Recurrentes». Corvelle anota los pagos vencidos cuando abres Finanzas; no mueve dinero real.',
  },
  {
    id: 'faq-shopping',
    category: 'Recetas',
    question: '¿Puedo compartir la lista de compras del plan semanal?',
    answer:
      'Sí. En Recetas, abre «Plan Semanal» y luego «Ver lista de compras»: puedes copiarla como texto o enviarla por WhatsApp o Telegram.',
  },
  {
    id: 'faq-biometric',
    category: 'Seguridad',
    question: '¿Cómo activo el desbloqueo biométrico?',
    answer:
      'En la aplicación para el teléfono, abre Configuración y activa «Desbloqueo Biométrico (Face ID / Huella)» en «Seguridad»: pedirá tu huella o tu rostro al cambiar de cuenta. No está disponible en el navegador.',
  },
  {
    id: 'faq-export',
    category: 'Respaldos',
    question: '¿Cómo exporto una copia de mis registros?',
    answer:
      'En Configuración, «Copia de Seguridad (JSON)» descarga los datos principales de cada módulo en un archivo que no se puede importar. No lo incluye todo: faltan, entre otros, los archivos, los pagos recurrentes, los ingredientes y pasos de las recetas, los entrenamientos, el agua, el sueño y el ciclo. Los respaldos que sí se restauran están en los ajustes de Finanzas, Recetas y Académico; este último no recupera calificaciones, subtareas ni recursos.',
  },
];
