const es = {
  noMail: 'El envío de correos no está configurado en el servidor.',
  mailFailed: 'No se pudo enviar el correo. Inténtalo de nuevo más tarde.',
  tooOften: 'Demasiadas solicitudes. Inténtalo de nuevo en unos minutos.',
  pin: {
    malformed: 'El PIN debe ser numérico de 6 dígitos',
    exists: 'Tu cuenta ya tiene un PIN.',
    missing: 'No hay un PIN configurado para tu cuenta.',
    wrong: 'PIN incorrecto. Intenta de nuevo.',
    locked: 'Demasiados intentos fallidos. El PIN está bloqueado temporalmente.',
    tooSoon: 'Ya has pedido un PIN hace poco. Espera cinco minutos para pedir otro.',
    sent: 'Se ha enviado un nuevo PIN a tu correo.',
    unsent: 'No se pudo enviar el correo y tu PIN no ha cambiado. Pide otro en cinco minutos.',
    subject: 'Tu nuevo PIN de administración de Corvelle',
    reason: 'Has pedido un PIN nuevo para la consola de Corvelle. El anterior ya no sirve.',
    ending: 'Si no lo has pedido tú, cambia ahora tu contraseña.',
  },
  reply: {
    subject: (subject: string) => `Respuesta a tu ticket: ${subject}`,
    reason: 'El equipo de soporte de Corvelle ha respondido a tu ticket:',
    button: 'Abrir mi ticket',
    ending: (id: string) => `ID del ticket: ${id}`,
  },
  recovery: {
    malformed: 'Escribe una dirección de correo válida.',
    subject: 'Tus tickets y PINs de acceso de Corvelle',
    reason: 'Estos son tus tickets con sus nuevos PINs. Los anteriores ya no sirven.',
    button: 'Abrir el portal de invitados',
    ending: 'Si no los has pedido, guarda este correo: solo se han enviado a esta dirección.',
  },
  push: {
    sent: (sent: number, all: number) => `Notificación enviada. Dispositivos: ${sent} de ${all}.`,
    noDevice: 'Tu cuenta no tiene dispositivos con las notificaciones activadas.',
    failed: 'El servicio de mensajería no aceptó la notificación.',
  },
};

const en: typeof es = {
  noMail: 'Sending mail is not configured on the server.',
  mailFailed: 'The mail could not be sent. Please try again later.',
  tooOften: 'Too many requests. Please try again in a few minutes.',
  pin: {
    malformed: 'The PIN must have 6 digits',
    exists: 'Your account already has a PIN.',
    missing: 'No PIN is set for your account.',
    wrong: 'Incorrect PIN. Please try again.',
    locked: 'Too many failed attempts. The PIN is locked for a while.',
    tooSoon: 'You asked for a PIN a moment ago. Wait five minutes to ask for another.',
    sent: 'A new PIN has been sent to your email.',
    unsent:
      'The mail could not be sent, and your PIN is unchanged. Ask for another in five minutes.',
    subject: 'Your new Corvelle admin PIN',
    reason: 'You asked for a new PIN for the Corvelle console. The old one no longer works.',
    ending: 'If you didn’t ask for it, change your password now.',
  },
  reply: {
    subject: (subject) => `Reply to your ticket: ${subject}`,
    reason: 'Corvelle’s support team has replied to your ticket:',
    button: 'Open my ticket',
    ending: (id) => `Ticket ID: ${id}`,
  },
  recovery: {
    malformed: 'Enter a valid email address.',
    subject: 'Your Corvelle tickets and access PINs',
    reason: 'Here are your tickets with their new PINs. The old ones no longer work.',
    button: 'Open the guest portal',
    ending: 'If you didn’t ask for them, keep this mail: they were sent to this address only.',
  },
  push: {
    sent: (sent, all) => `Notification sent. Devices: ${sent} of ${all}.`,
    noDevice: 'Your account has no devices with notifications turned on.',
    failed: 'The messaging service did not accept the notification.',
  },
};

/** Mails, and the answers that the client shows as they stand. */
export const texts = { es, en };
