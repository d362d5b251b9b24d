/** Small operations on texts. */

const ENTITIES: Record<string, string> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&apos;',
};

const StringUtil = {
  escapeEntities<Text extends string | null | undefined>(text: Text): Text | string {
    return text ? text.replace(/[&<>"']/g, (character) => ENTITIES[character]) : text;
  },

  trim(text: string): string {
    return text.trim();
  },

  isBlankString(value: unknown): boolean {
    return typeof value === 'string' && value.trim() === '';
  },

  /** Whether the value converts to a number; a blank text does not. */
  isNumber(value: unknown): boolean {
    return !Number.isNaN(Number(value)) && !StringUtil.isBlankString(value);
  },
};

export default StringUtil;
