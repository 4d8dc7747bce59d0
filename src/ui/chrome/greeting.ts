/** The key of the greeting among the common texts. */
export function greetingAt(hour: number) {
  if (hour >= 5 && hour < 12) return 'goodMorning';
  return hour >= 12 && hour < 19 ? 'goodAfternoon' : 'goodEvening';
}
