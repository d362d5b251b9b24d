type Part = JQuery<HTMLElement>;

/** Makes a part that answers clicks a button for the keyboard and for those who hear the page, too. */
function pressable(part$: Part, name?: string): Part {
  return part$
    .attr({ role: 'button', tabindex: 0, ...(name && { 'aria-label': name }) })
    .on('keydown', (event) => {
      if (event.target === event.currentTarget && (event.key === 'Enter' || event.key === ' ')) {
        event.preventDefault();
        part$[0].click();
      }
    });
}

export default pressable;
