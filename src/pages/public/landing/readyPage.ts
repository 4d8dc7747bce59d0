const READY_PAGE = 'ready-page';

/** The start page as the build wrote it into the document, while it is still there. */
export const readyPage = () => document.getElementById(READY_PAGE);

/** The application shows its own from here on. */
export const retireReadyPage = () => readyPage()?.remove();
