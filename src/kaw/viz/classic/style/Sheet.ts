import Selector from './Selector.ts';

/** By property, in the order in which the platform lists them. */
export type Declarations = Record<string, { value: string; important: boolean }>;

export interface Rule {
  selectors: Selector[];
  properties: Declarations;
}

/** Quoted text is matched so that it stays; what looks like a comment in it is none. */
const COMMENT = /("[^"]*"|'[^']*')|\/\*[\s\S]*?(?:\*\/|$)/g;

/**
 * Style text as rules: a sequence of selectors with their declarations, without anything nested. The
 * platform reads them, and applies them to the elements within the chart's class.
 */
export class Sheet {
  readonly source: string;
  readonly rules: readonly Rule[];
  /** Absent when the text was only to be read. */
  readonly styleElement?: HTMLStyleElement;

  /** A rule that the platform refuses is thrown as its error. */
  constructor(source: string, scopeClass?: string | null, parseOnly?: boolean) {
    const scope = scopeClass ? `.${scopeClass} ` : '';
    const element = document.head.appendChild(document.createElement('style'));

    this.source = source;
    try {
      this.rules = parse(element.sheet!, ruleTexts(source, scope), scope);
    } catch (error) {
      element.remove();
      throw error;
    }
    if (parseOnly) {
      element.remove();
    } else {
      this.styleElement = element;
    }
  }

  /** Calls back for each selector of each rule. */
  iterate(callback: (selector: Selector, properties: Declarations) => void): this {
    for (const { selectors, properties } of this.rules) {
      for (const selector of selectors) {
        callback(selector, properties);
      }
    }
    return this;
  }

  destroy(): this {
    this.styleElement?.remove();
    return this;
  }
}

/** Each rule with the scope before all its selectors. What follows the last rule is ignored. */
function ruleTexts(source: string, scope: string): string[] {
  const pieces = source.replace(COMMENT, (_, quoted?: string) => quoted ?? ' ').split('}');

  return pieces.slice(0, -1).map((piece) => {
    const [selectors, ...declarations] = piece.split('{');
    const scoped = selectors.split(',').map((selector) => scope + selector.trim());
    return `${[scoped.join(','), ...declarations].join('{')}}`;
  });
}

/** The sheet takes no effect before all its rules are in. */
function parse(sheet: CSSStyleSheet, rules: readonly string[], scope: string): Rule[] {
  sheet.disabled = true;
  for (const [index, rule] of rules.entries()) {
    sheet.insertRule(rule, index);
  }
  sheet.disabled = false;

  return Array.from(sheet.cssRules)
    .filter((rule): rule is CSSStyleRule => 'selectorText' in rule)
    .map(({ selectorText, style }) => ({
      selectors: selectorText.split(',').map((text) => new Selector(withoutScope(text, scope))),
      properties: declarationsOf(style),
    }));
}

function withoutScope(selector: string, scope: string): string {
  const text = selector.trim().replace(/\s+/g, ' ');
  return text.startsWith(scope) ? text.slice(scope.length) : text;
}

function declarationsOf(style: CSSStyleDeclaration): Declarations {
  const declarations = Array.from(style, (name) => [
    name,
    {
      value: style.getPropertyValue(name),
      important: style.getPropertyPriority(name) === 'important',
    },
  ]);
  return Object.fromEntries(declarations);
}

export default Sheet;
