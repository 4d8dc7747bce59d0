import { renderToStaticMarkup } from 'react-dom/server';
import { LandingPage } from './LandingPage';

/** The start page as the build writes it into its document. */
export const landingMarkup = () => renderToStaticMarkup(<LandingPage />);
