// Builds the client into dist/.

import { build } from 'vite';

await build();
