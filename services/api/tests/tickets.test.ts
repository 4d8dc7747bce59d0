import { describe, expect, test } from 'vitest';
import { openApi, type Person, refused } from './setting.ts';

const { ask, another, services, platform, mail, newPerson, newGuestTicket } = await openApi();
const support = await newPerson('support');

describe('the mail of a reply', () => {
  const reply = (body: object) => ask(support, 'POST /api/tickets/reply', body);

  test('takes everything but the message from the ticket, and escapes it', async () => {
    const ticketId = await newGuestTicket('Leo@example.com', '<i>Help</i>\r\nBcc: eve@example.com');
    const sent = { ticketId, toEmail: 'leo@example.com', message: '<img src=x>\nSecond line' };
    const forged = { subject: 'Forged', userName: 'Forged', language: 'es' };
    expect((await reply({ ...sent, ...forged })).status).toBe(200);

    const [content = ''] = mail.mailsTo('Leo@example.com');
    const html = content.slice(content.indexOf('<!doctype html>'));
    expect(html).toContain('Hi Leo,');
    expect(html).toContain('&#60;img src=x&#62;<br>Second line');
    expect(html).toContain('href="https://site.test/support/guest-access#language=en"');
    expect(content).not.toMatch(/Forged|^Bcc/m);
    expect(mail.mailsTo('eve@example.com')).toEqual([]);
  });

  test("goes to the account's address when the ticket names none", async () => {
    const ana = await newPerson();
    const { data } = await ana.client
      .from('support_chats')
      .insert({ user_id: ana.id, subject: 'Help', type: 'ticket' })
      .select('id')
      .single();
    await reply({ ticketId: data?.id, toEmail: ana.email, message: 'Listo' });
    expect(mail.mailsTo(ana.email)).toEqual([expect.stringContaining(`/support-chat/${data?.id}`)]);
  });

  test('is refused for another address, bad input, or a mail that did not leave', async () => {
    const toEmail = 'mia@example.com';
    const good = { ticketId: await newGuestTicket(toEmail), toEmail, message: 'Hello' };
    for (const [status, change] of [
      [400, { toEmail: 'eve@example.com' }],
      [400, { toEmail: `${toEmail}, eve@example.com` }],
      [400, { message: '  ' }],
      [400, { ticketId: 'x&or=(id.not.is.null)' }],
      [404, { ticketId: crypto.randomUUID() }],
    ] as const) {
      expect(await reply({ ...good, ...change })).toEqual(refused(status));
    }
    mail.state.unknownAddress = toEmail;
    expect(await reply(good)).toEqual(refused(503));
    expect([...mail.mailsTo(toEmail), ...mail.mailsTo('eve@example.com')]).toEqual([]);
  });

  test("leaves neither for the sender's own ticket nor without end", async () => {
    const toEmail = 'anybody@example.com';
    const open = (holder: Person) =>
      holder.client
        .from('support_chats')
        .insert({ user_id: holder.id, subject: 'Help', type: 'ticket', contact_email: toEmail })
        .select('id')
        .single()
        .throwOnError();
    const helper = await newPerson('support');
    const send = async (ticketId: string) =>
      (await ask(helper, 'POST /api/tickets/reply', { ticketId, toEmail, message: 'Hi' })).status;
    expect(await send((await open(helper)).data.id)).toBe(403);
    expect(mail.mailsTo(toEmail)).toEqual([]);

    const { id } = (await open(await newPerson())).data;
    const statuses = [];
    for (let n = 0; n <= 20; n++) statuses.push(await send(id));
    expect(statuses).toEqual([...Array(20).fill(200), 429]);
  });
});

describe("recovery of a visitor's PINs", () => {
  const recover = (api: { ask: typeof ask }, contactEmail: unknown) =>
    api.ask(null, 'POST /api/tickets/recover-all', { contactEmail });

  async function opens(p_ticket_id: string, p_pin?: string): Promise<boolean> {
    const visitor = services.createClient();
    return (await visitor.rpc('get_guest_ticket_data', { p_ticket_id, p_pin })).data.ok;
  }

  test('mails a new one for each ticket, once, and answers alike for any address', async () => {
    const api = await another();
    const address = 'noa@example.com';
    const tickets = [await newGuestTicket(address), await newGuestTicket('NOA@example.com')];
    const unknown = await recover(api, 'nobody@example.com');
    expect(unknown.status).toBe(200);
    expect(await recover(api, ` ${address} `)).toEqual(unknown);
    expect(await recover(api, address)).toEqual(unknown);
    await api.settle();

    expect(mail.mailsTo('nobody@example.com')).toEqual([]);
    // To the address of the newest ticket, as it was written there.
    const [content = '', ...more] = mail.mailsTo('NOA@example.com');
    expect(more).toEqual([]);
    for (const ticket of tickets) {
      expect(await opens(ticket, 'AB12CD')).toBe(false);
      expect(await opens(ticket, content.match(`${ticket}\\s+PIN: (\\w{6})`)?.[1])).toBe(true);
    }
  });

  test('leaves them as they are when a look-alike of the address is asked for', async () => {
    const api = await another();
    const ticket = await newGuestTicket('luis@inbox.example');
    expect((await recover(api, 'luis@İnbox.example')).status).toBe(200);
    await api.settle();
    expect(await opens(ticket, 'AB12CD')).toBe(true);
    await recover(api, 'LUIS@inbox.example');
    await api.settle();
    expect(mail.mailsTo('luis@inbox.example')).toHaveLength(1);
  });

  test("brings no link of the visitor's", async () => {
    const api = await another();
    const subject =
      'Factura 12: ve a https://evil.example/x, evil。example o +57 300 123 4567 o 600.123,4567';
    const ticketId = await newGuestTicket('tia@example.com', subject);
    await recover(api, 'tia@example.com');
    await api.settle();
    const message = 'Hello';
    await ask(support, 'POST /api/tickets/reply', {
      ticketId,
      toEmail: 'tia@example.com',
      message,
    });
    const contents = mail.mailsTo('tia@example.com');
    expect(contents).toHaveLength(2);
    for (const content of contents) {
      expect(content).toContain('Factura 12');
      expect(content).not.toMatch(/evil\S|4567/);
    }
  });

  test('answers without waiting for the mail, whose time would give the address away', async () => {
    let letGo = () => {};
    const held = new Promise<void>((resolve) => {
      letGo = resolve;
    });
    const api = await another({ mailer: { check: async () => {}, send: () => held } });
    await newGuestTicket('ivy@example.com');
    expect((await recover(api, 'ivy@example.com')).status).toBe(200);
    letGo();
  });

  test('keeps the old PINs, and says so, where it could not finish', async () => {
    const ticket = await newGuestTicket('zoe@example.com');
    for (const [isDown, changes] of [
      [true, {}],
      [false, { mailer: undefined }],
      [false, { platform: { ...platform, serviceKey: 'wrong' } }],
    ] as const) {
      mail.state.isDown = isDown;
      const api = await another(changes);
      expect(await recover(api, 'zoe@example.com')).toEqual(refused(503));
      await api.settle();
    }
    expect(await opens(ticket, 'AB12CD')).toBe(true);
  });

  test('keeps the old PINs when the mail server turns their mail down', async () => {
    const api = await another();
    const ticket = await newGuestTicket('gone@example.com');
    Object.assign(mail.state, { isDown: false, unknownAddress: 'gone@example.com' });
    expect((await recover(api, 'gone@example.com')).status).toBe(200);
    await api.settle();
    expect(await opens(ticket, 'AB12CD')).toBe(true);
  });

  test('refuses what is no address', async () => {
    for (const address of [undefined, 'noa', ['noa@example.com']]) {
      expect(await recover({ ask }, address)).toEqual(refused(400));
    }
  });

  test.each([
    { proxies: 0, sixth: 429 },
    { proxies: 1, sixth: 200 },
  ])(
    'limits each caller, named by a header only behind a proxy: %o',
    async ({ proxies, sixth }) => {
      const api = await another({ proxies });
      const statuses: number[] = [];
      for (let round = 1; round <= 6; round++) {
        const response = await fetch(`${api.url}/api/tickets/recover-all`, {
          method: 'POST',
          headers: { 'x-real-ip': `192.0.2.${round}`, 'x-forwarded-for': `192.0.2.${round}` },
          body: JSON.stringify({ contactEmail: `guess${round}@example.com` }),
        });
        statuses.push(response.status);
      }
      expect(statuses).toEqual([200, 200, 200, 200, 200, sixth]);
    },
  );
});
