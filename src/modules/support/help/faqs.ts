export interface HelpFaq {
  id: string;
  category: string;
  question: string;
  answer: string;
}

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
      'Sí: ves lo que ya se cargó en tu dispositivo, y la mayoría de los cambios se guardan en él y se envían al volver la conexión. Los archivos, la comunidad y el soporte sí necesitan internet.',
  },
  {
    id: 'faq-gpa',
    category: 'Académico',
    question: '¿Cómo se calcula mi promedio ponderado?',
    answer:
      'Cada nota se multiplica por su porcentaje, y la suma se divide entre el total de los porcentajes registrados. Por ejemplo, un 4,0 que vale 30% y un 3,0 que vale 20% dan un promedio de 3,6.',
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
      'Sí. En Recetas, abre «Plan Semanal» y luego «Lista de Compras»: puedes copiarla como texto o enviarla por WhatsApp o Telegram.',
  },
  {
    id: 'faq-biometric',
    category: 'Seguridad',
    question: '¿Cómo activo el desbloqueo biométrico?',
    answer:
      'En la aplicación para el teléfono, abre Configuración y activa «Desbloqueo Biométrico» en «Seguridad»: pedirá tu huella o tu rostro al cambiar de cuenta. No está disponible en el navegador.',
  },
  {
    id: 'faq-export',
    category: 'Respaldos',
    question: '¿Cómo exporto una copia de mis registros?',
    answer:
      'En Configuración, «Copia de Seguridad Completa (JSON)» descarga tus registros en un archivo para conservarlo, que no se puede importar. Los respaldos que sí se restauran están en los ajustes de Finanzas, Académico y Recetas.',
  },
];
