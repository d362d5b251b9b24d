/** The names of the days from Monday to Sunday, of a list that begins with Sunday. */
function mondayFirst(days: readonly string[] | null): string[] | null {
  return days && [...days.slice(1), days[0]];
}

export default mondayFirst;
