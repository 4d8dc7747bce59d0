// Renders the pictures that need pixels from public/favicon.svg.

import { readFileSync } from 'node:fs';
import { chromium } from '@playwright/test';
import { needChromium } from './chromium.ts';

const folder = new URL('../public/icons/', import.meta.url);
const logo = readFileSync(new URL('../favicon.svg', folder), 'utf8');
// Phones cut these to a shape of their own, so the colour goes to the edge.
const fullBleed = logo.replace(' rx="116"', '');

const pictures = [
  { name: 'logo-dark', size: 96, svg: logo },
  { name: 'icon-192', size: 192, svg: logo },
  { name: 'icon-512', size: 512, svg: logo },
  { name: 'maskable-512', size: 512, svg: fullBleed },
  { name: 'apple-touch', size: 180, svg: fullBleed },
];

const browser = await chromium.launch({ executablePath: needChromium() });
for (const { name, size, svg } of pictures) {
  const page = await browser.newPage({ viewport: { width: size, height: size } });
  await page.setContent(`<style>body { margin: 0 } svg { display: block }</style>${svg}`);
  const path = new URL(`${name}.png`, folder).pathname;
  await page.screenshot({ path, omitBackground: true });
  await page.close();
}
await browser.close();
