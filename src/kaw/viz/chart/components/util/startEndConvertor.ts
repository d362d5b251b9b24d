/** The two ends of the plot's window. One that is not set, or is empty, is undefined. */
function startEndConvertor<Bound>(start: Bound, end: Bound) {
  const given = (bound: Bound) => (bound === '' ? undefined : (bound ?? undefined));
  return { start: given(start), end: given(end) };
}

export default startEndConvertor;
