// biome-ignore lint/suspicious/noExplicitAny: replaced by the generated row types
export type Database = any;
