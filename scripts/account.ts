/*
 * Changes one account from the command line: through the server that already runs on the data
 * folder or, without an answer from one, by opening the database itself.
 */
import { existsSync } from 'node:fs';
import { askRunningServer, changeAccount } from '../services/console.ts';
import { openDatabase } from '../services/database/index.ts';
import { explain, settings } from './settings.ts';

const [command, email, role] = process.argv.slice(2);
const { dataDir } = settings;

function end(message: string, code: number): never {
  console.log(message);
  process.exit(code);
}

if (command === 'role' && !role) {
  end('Say who and what, as in: npm run role -- ana@example.org owner', 1);
}
// The calls below get the role but not the command, so a third word after another command would
// pass for a role.
if (!email || (command !== 'role' && role)) {
  end('Say whose, as in: npm run factor-off -- ana@example.org', 1);
}
if (!existsSync(dataDir)) end(`There is no data in ${dataDir} yet: run npm start first.`, 1);

const answer = await askRunningServer(dataDir, email, role);
if (answer) end(answer.message, answer.done ? 0 : 1);

const database = await openDatabase({ dataDir }).catch(explain);
/**
 * A failure becomes a message with code 1 instead of ending the script here, so the database is
 * still closed before the exit.
 */
const [message, code] = await changeAccount(database, email, role).then(
  (done) => [done, 0] as const,
  (error: Error) => [error.message, 1] as const,
);
await database.close();
end(message, code);
