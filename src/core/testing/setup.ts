import { WebSocket } from 'ws';

// The database client wants one as soon as it is loaded; Node has it from version 22 on.
globalThis.WebSocket ??= WebSocket as unknown as typeof globalThis.WebSocket;
