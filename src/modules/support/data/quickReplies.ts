import { readLocalJson, writeLocal } from '@/core/device/localValues';

const KEY = 'support_quick_replies';
export const MAX_QUICK_REPLIES = 20;

const templatesOf = (list: unknown): string[] =>
  Array.isArray(list) ? list.filter((text) => typeof text === 'string' && text.trim()) : [];

export const loadQuickReplies = () => templatesOf(readLocalJson(KEY));

/** Returns what the device holds afterwards, which is the old list when its storage is full. */
export function saveQuickReplies(list: readonly string[]) {
  writeLocal(KEY, JSON.stringify(templatesOf(list).slice(0, MAX_QUICK_REPLIES)));
  return loadQuickReplies();
}

/** The text is missing from the result when there was no room for it. */
export function addQuickReply(text: string) {
  const template = text.trim();
  const stored = loadQuickReplies();
  if (!template || stored.includes(template) || stored.length >= MAX_QUICK_REPLIES) return stored;
  return saveQuickReplies([...stored, template]);
}

export const removeQuickReply = (text: string) =>
  saveQuickReplies(loadQuickReplies().filter((template) => template !== text));
