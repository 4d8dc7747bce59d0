// biome-ignore-all lint/suspicious/noExplicitAny: replaced by the generated row types
type Row = Record<string, any>;
type Table = { Row: Row; Insert: Row; Update: Row; Relationships: [] };

export type Database = {
  public: {
    Tables: Record<string, Table>;
    Views: Record<string, never>;
    Functions: Record<string, { Args: Row; Returns: any }>;
  };
};
