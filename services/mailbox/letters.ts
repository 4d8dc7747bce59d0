import type { LinkType } from '../auth/links.ts';
import { greet, type Language, languageOf, layOut } from './layout.ts';

interface Words {
  subject: string;
  reason: string;
  button: string;
  ending: string;
}

const letters: Record<Language, Record<LinkType, Words>> = {
  es: {
    signup: {
      subject: 'Confirma tu correo en Corvelle',
      reason: 'Gracias por unirte a Corvelle. Confirma tu dirección para empezar:',
      button: 'Confirmar mi correo',
      ending: 'Si no has creado esta cuenta, ignora este mensaje.',
    },
    recovery: {
      subject: 'Restablece tu contraseña de Corvelle',
      reason: 'Has pedido una contraseña nueva para Corvelle. Elígela aquí:',
      button: 'Elegir una contraseña',
      ending: 'Si no la has pedido, ignora este mensaje: tu contraseña sigue siendo la misma.',
    },
    email_change: {
      subject: 'Confirma tu nuevo correo en Corvelle',
      reason:
        'Has pedido usar esta dirección en Corvelle. Confírmala aquí, y abre también el enlace que enviamos a tu dirección actual:',
      button: 'Confirmar el cambio',
      ending: 'Si no lo has pedido, ignora este mensaje y nada cambiará.',
    },
    email_change_current: {
      subject: 'Confirma el cambio de tu correo en Corvelle',
      reason:
        'Has pedido que tu cuenta de Corvelle use la dirección {address}. Confírmalo aquí, y abre también el enlace que enviamos allí:',
      button: 'Confirmar el cambio',
      ending:
        'Si no lo has pedido, no abras el enlace y nada cambiará. Cambia tu contraseña: alguien ha usado tu sesión.',
    },
  },
  en: {
    signup: {
      subject: 'Confirm your email for Corvelle',
      reason: 'Thanks for joining Corvelle. Confirm your address to get started:',
      button: 'Confirm my email',
      ending: 'If you didn’t create this account, you can ignore this message.',
    },
    recovery: {
      subject: 'Reset your Corvelle password',
      reason: 'You asked for a new password for Corvelle. Choose it here:',
      button: 'Choose a password',
      ending: 'If you didn’t ask for it, ignore this message: your password stays the same.',
    },
    email_change: {
      subject: 'Confirm your new email for Corvelle',
      reason:
        'You asked to use this address for Corvelle. Confirm it here, and also open the link that we sent to your present address:',
      button: 'Confirm the change',
      ending: 'If you didn’t ask for it, ignore this message and nothing will change.',
    },
    email_change_current: {
      subject: 'Confirm the change of your Corvelle email',
      reason:
        'You asked for your Corvelle account to use the address {address}. Confirm it here, and also open the link that we sent there:',
      button: 'Confirm the change',
      ending:
        'If you didn’t ask for it, don’t open the link and nothing will change. Change your password: somebody has used your session.',
    },
  },
};

const validity = {
  es: 'El enlace sirve una sola vez y caduca en 24 horas.',
  en: 'The link works once and expires in 24 hours.',
};

const notices = {
  es: {
    subject: 'El correo de tu cuenta de Corvelle ha cambiado',
    reason: (address: string) => `Tu cuenta de Corvelle usa desde ahora la dirección ${address}.`,
    ending: 'Si no lo has pedido tú, escribe cuanto antes al soporte de Corvelle.',
  },
  en: {
    subject: 'The email of your Corvelle account has changed',
    reason: (address: string) => `From now on your Corvelle account uses the address ${address}.`,
    ending: 'If you didn’t ask for it, write to Corvelle’s support right away.',
  },
};

const factorNotices = {
  es: {
    subject: 'Tu cuenta de Corvelle pide ahora un código',
    reason:
      'Se ha activado la verificación en dos pasos: tu cuenta pide desde ahora un código de una app de autenticación, además de la contraseña.',
  },
  en: {
    subject: 'Your Corvelle account now asks for a code',
    reason:
      'Two-step verification has been enabled: from now on your account asks for a code from an authenticator app, in addition to the password.',
  },
};

export function writeLetter(
  type: LinkType,
  link: string,
  language: unknown,
  name: unknown,
  newAddress: string,
) {
  const code = languageOf(language);
  const { subject, reason, button, ending } = letters[code][type];
  return layOut(code, subject, [
    greet(code, name),
    reason.replace('{address}', () => newAddress),
    { link, label: button },
    { note: `${validity[code]} ${ending}` },
  ]);
}

/** For the address that an account had until now. */
export function writeAddressNotice(address: string, language: unknown, name: unknown) {
  const code = languageOf(language);
  const { subject, reason, ending } = notices[code];
  return layOut(code, subject, [greet(code, name), reason(address), { note: ending }]);
}

/** For an account that has got a second factor. */
export function writeFactorNotice({ language, name }: Record<string, unknown>) {
  const code = languageOf(language);
  const { subject, reason } = factorNotices[code];
  return layOut(code, subject, [greet(code, name), reason, { note: notices[code].ending }]);
}
