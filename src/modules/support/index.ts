/*
 * Gathers what the support module offers to others: message hooks, conversation and message rules,
 * and three thread components that load on demand.
 */
import { lazyPart } from '@/ui/lazyPart';

export {
  addToThread,
  changeQuietly,
  rereadThread,
  useSendMessage,
  useThread,
} from './data/messages';
export { deadline, readAgain } from './data/requests';
export {
  type Conversation,
  type ConversationKind,
  categoryName,
  kindOf,
} from './rules/conversations';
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
export const QuickReplies = lazyPart(async () => ({
  default: (await import('./thread/QuickReplies')).QuickReplies,
}));
/**
 * The module exports its component by name, so the import is reshaped into an object with a
 * `default`, as for the other two parts.
 */
export const Thread = lazyPart(async () => ({ default: (await import('./thread/Thread')).Thread }));
export const MessageBubble = lazyPart(async () => ({
  default: (await import('./thread/MessageBubble')).MessageBubble,
}));
