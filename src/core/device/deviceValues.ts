import { ObjectStore } from './indexedDb';

/** The texts kept on the device, shared by the page and the background workers. */
export const deviceValues = new ObjectStore('corvelle_values', 'values');

export const deviceValueStore = {
  getItem: (key: string) => deviceValues.get<string>(key),
  setItem: async (key: string, value: string) => {
    await deviceValues.set(key, value);
  },
  removeItem: async (key: string) => {
    await deviceValues.remove(key);
  },
};
