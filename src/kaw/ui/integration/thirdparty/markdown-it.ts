import MarkdownIt from 'markdown-it';

const markdown = new MarkdownIt({ html: false });

/** Markup in the text stays text, and no link leads to a script. */
function renderMarkdown(text: string): string {
  return markdown.render(text);
}

export default renderMarkdown;
