const PRERENDERED_PAGE = 'prerendered-page';

/** The start page as the build wrote it into the document, while it is still there. */
export const prerenderedPage = () => document.getElementById(PRERENDERED_PAGE);

/** The application shows its own from here on. */
export const removePrerenderedPage = () => prerenderedPage()?.remove();
