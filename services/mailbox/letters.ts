import type { LinkType } from '../auth/links.ts';

interface Words {
  subject: string;
  reason: string;
  button: string;
  ending: string;
}

const letters: Record<'es' | 'en', Record<LinkType, Words>> = {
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
      reason: 'Has pedido usar esta dirección en Corvelle. Confírmala aquí:',
      button: 'Confirmar el cambio',
      ending: 'Si no lo has pedido, ignora este mensaje y nada cambiará.',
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
      reason: 'You asked to use this address for Corvelle. Confirm it here:',
      button: 'Confirm the change',
      ending: 'If you didn’t ask for it, ignore this message and nothing will change.',
    },
  },
};

const frame = {
  es: {
    greet: (name: string) => `Hola${name && `, ${name}`}:`,
    validity: 'El enlace sirve una sola vez y caduca en 24 horas.',
  },
  en: {
    greet: (name: string) => `Hi${name && ` ${name}`},`,
    validity: 'The link works once and expires in 24 hours.',
  },
};

export const escapeHtml = (text: string) =>
  text.replace(/[&<>"']/g, (character) => `&#${character.charCodeAt(0)};`);

/** Whoever signs up with somebody else's address must not write to them: no links, no long texts. */
const isName = /^[\p{L}\p{M}\s'’-]{1,60}$/u;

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

type Code = keyof typeof frame;

const codeOf = (language: unknown): Code => (language === 'en' ? 'en' : 'es');

const greetingOf = (code: Code, name: unknown) =>
  frame[code].greet(isName.test(String(name ?? '')) ? String(name).trim() : '');

const sheet = (code: Code, greeting: string, content: string, ending: string) => `<!doctype html>
<html lang="${code}">
<body style="margin:0;padding:32px 16px;background:#f4f4f7;color:#1d1d24;font:16px/1.6 system-ui,sans-serif">
<div style="max-width:480px;margin:auto;padding:32px;background:#fff;border-radius:20px">
<p style="margin:0 0 24px;font-size:20px;font-weight:700">Corvelle</p>
<p>${escapeHtml(greeting)}</p>
${content}
<p style="font-size:14px;color:#5b5b66">${ending}</p>
</div>
</body>
</html>`;

export function writeLetter(type: LinkType, link: string, language: unknown, name: unknown) {
  const code = codeOf(language);
  const { subject, reason, button, ending } = letters[code][type];
  const { validity } = frame[code];
  const greeting = greetingOf(code, name);

  const text = [greeting, reason, link, validity, ending, 'Corvelle'].join('\n\n');
  const content = `<p>${reason}</p>
<p style="margin:28px 0"><a href="${escapeHtml(link)}" style="display:inline-block;padding:12px 24px;background:#3a3ac8;color:#fff;border-radius:999px;text-decoration:none;font-weight:600">${button}</a></p>`;
  return { subject, text, html: sheet(code, greeting, content, `${validity} ${ending}`) };
}

/** For the address that an account had until now. */
export function writeAddressNotice(address: string, language: unknown, name: unknown) {
  const code = codeOf(language);
  const { subject, reason, ending } = notices[code];
  const greeting = greetingOf(code, name);
  const text = [greeting, reason(address), ending, 'Corvelle'].join('\n\n');
  const content = `<p>${escapeHtml(reason(address))}</p>`;
  return { subject, text, html: sheet(code, greeting, content, ending) };
}
