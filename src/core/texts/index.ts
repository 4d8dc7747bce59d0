export { errorTexts, holdTexts, loadTexts } from './documents';
export type { Language, Namespace, TextKey, Translate } from './keys';
export { fetchText, fillText, storedLanguage, translate } from './lookup';
export { TranslationProvider, useTranslation } from './TranslationProvider';
export { withTexts } from './withTexts';
