import { deviceValues } from '../device/deviceValues';

const REFUSED_TABLES = 'offline_refused_tables';

/** The worker can't show a toast, so the next page that opens tells the user. */
export async function rememberRefusal(table: string): Promise<void> {
  const tables = await deviceValues.get<string>(REFUSED_TABLES);
  await deviceValues.set(REFUSED_TABLES, tables ? `${tables},${table}` : table);
}

export async function takeRememberedRefusals(): Promise<string[]> {
  const tables = await deviceValues.get<string>(REFUSED_TABLES);
  if (!tables) return [];
  await deviceValues.remove(REFUSED_TABLES);
  return [...new Set(tables.split(','))];
}
