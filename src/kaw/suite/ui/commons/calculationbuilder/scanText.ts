/**
 * Splits the text of an expression. Tokens and the marks on faulty ones both come from this scan, so
 * that they never disagree on what a token is.
 */
import PLACEHOLDER from './PLACEHOLDER.ts';
import type { Token } from './tokens.ts';

export interface Piece {
  text: string;
  /** Absent for white space. */
  token?: Token;
}

/** What the expression allows. */
export interface Grammar {
  /** Words such as "and" are no operators here: they may be part of a name. */
  isOperator(text: string): boolean;
  isFunction(word: string): boolean;
  /** Those of the application that hold blanks, in lower case, from the longest. */
  namesWithBlanks: string[];
  hasStrings: boolean;
}

/** The pieces make up the whole text. */
function scanText(text: string, grammar: Grammar): Piece[] {
  const pieces: Piece[] = [];
  for (let start = 0; start < text.length; start += pieces.at(-1)!.text.length) {
    pieces.push(readPiece(text, start, grammar));
  }
  return pieces;
}

function readPiece(text: string, start: number, grammar: Grammar): Piece {
  const blanks = readBlanks(text, start);
  if (blanks) {
    return { text: blanks };
  }
  if (text[start] === PLACEHOLDER[0]) {
    const isWhole = text.startsWith(PLACEHOLDER, start);
    return { text: isWhole ? PLACEHOLDER : PLACEHOLDER[0], token: { key: '' } };
  }
  const operator = readOperator(text, start, grammar);
  if (operator) {
    return { text: operator, token: { key: operator } };
  }

  const word = readWord(text, start, grammar);
  if (!grammar.isFunction(word)) {
    return { text: word, token: { key: word } };
  }
  // its opening bracket belongs to a function
  const end = start + word.length;
  const gap = readBlanks(text, end);
  return text[end + gap.length] === '('
    ? { text: `${word}${gap}(`, token: { key: word } }
    : { text: word, token: { key: word, type: 'Error' } };
}

/** The longer operator wins: "<=" is one. */
function readOperator(text: string, start: number, grammar: Grammar): string | undefined {
  return [text.slice(start, start + 2), text[start]].find((each) => grammar.isOperator(each));
}

/** A text in quotes is one word, whatever is in it, and ends with its second quote. */
function readWord(text: string, start: number, grammar: Grammar): string {
  const name = readNameWithBlanks(text, start, grammar);
  if (name) {
    return name;
  }
  let isString = false;
  let end = start;

  for (; end < text.length; end += 1) {
    if (grammar.hasStrings && text[end] === '"') {
      if (isString) {
        return text.slice(start, end + 1);
      }
      isString = true;
    } else if (!isString && isSeparator(text, end, grammar)) {
      break;
    }
  }
  return text.slice(start, end);
}

/** What was chosen as a tile is found again in the text that was stored of it. */
function readNameWithBlanks(text: string, start: number, grammar: Grammar): string | undefined {
  return grammar.namesWithBlanks
    .map((name) => text.slice(start, start + name.length))
    .find((found, index) => {
      const end = start + found.length;
      const isWhole = end === text.length || isSeparator(text, end, grammar);
      return isWhole && found.toLowerCase() === grammar.namesWithBlanks[index];
    });
}

function isSeparator(text: string, index: number, grammar: Grammar): boolean {
  return (
    text[index] === PLACEHOLDER[0] ||
    !!readBlanks(text, index) ||
    !!readOperator(text, index, grammar)
  );
}

function readBlanks(text: string, start: number): string {
  const blanks = /\s*/y;
  blanks.lastIndex = start;
  return blanks.exec(text)![0];
}

export default scanText;
