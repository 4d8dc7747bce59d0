import { lazy } from 'react';

export {
  addToThread,
  changeQuietly,
  rereadThread,
  useSendMessage,
  useThread,
} from './data/messages';
export { deadline, readAgain } from './data/requests';
export { type Conversation, type ConversationKind, kindOf } from './rules/conversations';
export {
  appendQuickReply,
  isSystemLine,
  publicName,
  putBack,
  type SupportMessage,
  SYSTEM_PREFIX,
} from './rules/messages';
export type { StaffPresencePayload } from './rules/presence';

// These read the catalogues `support` and `supportPage`.
export const QuickReplies = lazy(async () => ({
  default: (await import('./thread/QuickReplies')).QuickReplies,
}));
export const Thread = lazy(async () => ({ default: (await import('./thread/Thread')).Thread }));
export const MessageBubble = lazy(async () => ({
  default: (await import('./thread/MessageBubble')).MessageBubble,
}));
