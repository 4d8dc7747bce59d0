/**
 * Gives help guides their shape and two builders: `steps` turns a record of titles and
 * descriptions into numbered steps, and `guide` joins a card with its detail.
 */
export interface HelpGuideStep {
  step: string;
  title: string;
  description: string;
}

export interface HelpGuideSection {
  title: string;
  icon?: string;
  steps: HelpGuideStep[];
}

export interface HelpGuideDetail {
  id: string;
  icon: string;
  title: string;
  summary: string;
  sections?: HelpGuideSection[];
  /** For a guide without sections. */
  steps?: HelpGuideStep[];
  tips?: string[];
}

export interface HelpGuide {
  id: string;
  icon: string;
  title: string;
  description: string;
  fullData: HelpGuideDetail;
}

/**
 * The card's id and icon are copied into `fullData`, which is why `detail` may not carry them: the
 * two levels can't disagree.
 */
export const guide = (
  card: Omit<HelpGuide, 'fullData'>,
  detail: Omit<HelpGuideDetail, 'id' | 'icon'>,
): HelpGuide => ({ ...card, fullData: { id: card.id, icon: card.icon, ...detail } });

/** Numbers the steps, each given as its title and its description. */
export const steps = (texts: Record<string, string>): HelpGuideStep[] =>
  Object.entries(texts).map(([title, description], index) => ({
    step: String(index + 1),
    title,
    description,
  }));
