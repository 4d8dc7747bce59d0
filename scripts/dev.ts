import { createServer } from 'vite';
import { servicePaths, startServices } from '../services/server.ts';
import { explain, settings, stopOnSignal } from './settings.ts';

const { port, dataDir, appUrls = [] } = settings;
// Only for this machine: behind the proxy, every caller looks like the machine itself.
const host = '127.0.0.1';
const siteUrl = `http://${host}:${port}`;

const services = await startServices({
  dataDir,
  siteUrl,
  appUrls: [`http://localhost:${port}`, ...appUrls],
}).catch(explain);
const toServices = { target: services.url, ws: true };
const vite = await createServer({
  server: {
    host,
    port,
    strictPort: true,
    proxy: Object.fromEntries(servicePaths.map((path) => [`^${path}([/.?]|$)`, toServices])),
  },
});

async function stop(): Promise<void> {
  await vite.close();
  await services.stop();
}

stopOnSignal({ stop });
await vite.listen().catch(async (error) => {
  await stop();
  explain(error);
});
console.log(`Corvelle runs at ${siteUrl}`);
console.log(`Its mails land in ${siteUrl}/mailbox?key=${services.secrets.mailbox}`);
