const PRERENDERED_PAGE = 'prerendered-page';

/** The page that the build has written into the document, until the application's own page replaces it. */
export const prerenderedPage = () => document.getElementById(PRERENDERED_PAGE);

export const removePrerenderedPage = () => prerenderedPage()?.remove();
