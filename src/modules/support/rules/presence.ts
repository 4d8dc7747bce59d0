/** What staff on duty track in the presence room. */
export interface StaffPresencePayload {
  is_admin: true;
  admin_id: string;
  online_at: string;
}

/** Anybody can track anything in the room, so it decides the "online" hint and nothing else. */
export function readPresence(state: Record<string, readonly unknown[]>) {
  const isStaff = (entry: unknown) => (entry as StaffPresencePayload | null)?.is_admin === true;
  const clients = Object.values(state);
  return {
    isAvailable: clients.some((entries) => entries.some(isStaff)),
    staffOnline: clients.filter(([first]) => isStaff(first)).length,
  };
}
