const ISO_DAY = /^\d{4}-\d\d-(\d\d)(?!\d)/;

/**
 * Whether a text by ISO 8601 begins with a day that its month lacks, as "2026-02-30". Some engines take it for
 * one of the next month, others for none.
 */
function isMissingDay(text: string): boolean {
  const [day, number] = ISO_DAY.exec(text) ?? [];
  return !!day && new Date(`${day}T00:00Z`).getUTCDate() !== Number(number);
}

export default isMissingDay;
