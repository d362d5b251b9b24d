/** Parses and writes XML. A parse error is never thrown: it is recorded on the document. */

/** After a successful parse, `errorCode` is 0 and nothing else is set. */
export interface ParseError {
  errorCode: number;
  url?: string;
  reason?: string;
  srcText?: string;
  line?: number;
  linepos?: number;
  filepos?: number;
  type?: string;
}

export interface ParsedDocument extends XMLDocument {
  parseError: ParseError;
}

const UNKNOWN_ERROR: Readonly<ParseError> = {
  errorCode: -1,
  url: '',
  reason: 'unknown error',
  srcText: '',
  line: -1,
  linepos: -1,
  filepos: -1,
  type: 'error',
};

const FORBIDDEN = /[^\t\n\r\x20-\ud7ff\ue000-\ufffd\u{10000}-\u{10ffff}]/gu;

/** How parsers word their errors. The last form names line and column only. */
const FIREFOX =
  /XML Parsing Error: (.*)\r?\nLocation: (.*)\r?\nLine Number (\d+), Column (\d+):([\s\S]*)/;
const WEBKIT = /^(error|warning) on line (\d+) at column (\d+): (.*\S)/s;
const SHORT = /^(\d+):(\d+): (.*)/;

const XMLHelper = {
  parse(text: string): ParsedDocument {
    const document = new DOMParser().parseFromString(text, 'application/xml') as ParsedDocument;
    document.parseError ??= XMLHelper.getParseError(document);
    return document;
  },

  getParseError(document: Document | null | undefined): ParseError {
    if (!document?.documentElement) {
      return { ...UNKNOWN_ERROR };
    }
    const report = parserReport(document);
    return report ? { ...UNKNOWN_ERROR, ...readReport(report) } : { errorCode: 0 };
  },

  /** Servers send long lists, and the live ones of a document can cost the square of their length. */
  childrenOf(element: Element): Element[] {
    const children: Element[] = [];
    for (let child = element.firstElementChild; child; child = child.nextElementSibling) {
      children.push(child);
    }
    return children;
  },

  /** Serializers write every character, also those for which the reader of the text refuses it all. */
  serialize(node: Node): string {
    return XMLHelper.withoutForbidden(new XMLSerializer().serializeToString(node));
  },

  /** With the replacement character for each that no XML may hold, such as a control character. */
  withoutForbidden(text: string): string {
    return text.replace(FORBIDDEN, '\ufffd');
  },
};

/**
 * Parsers report an error as an element of this name, either as the whole document or within it and
 * then in a namespace. Without one it is content that the text itself holds.
 */
function parserReport(document: Document): Element | undefined {
  const elements = Array.from(document.querySelectorAll('parsererror'));
  return elements.find((element) => element.namespaceURI || element === document.documentElement);
}

function readReport(report: Element): Partial<ParseError> {
  const text = report.textContent ?? '';

  const firefox = text.match(FIREFOX);
  if (firefox) {
    const [, reason, url, line, linepos, srcText] = firefox;
    return { reason, url, line: Number(line), linepos: Number(linepos), srcText };
  }

  const lines = Array.from(report.children, (child) => child.textContent);
  const webkit = lines.map((line) => line.match(WEBKIT)).find((match) => !!match);
  if (webkit) {
    const [, type, line, linepos, reason] = webkit;
    return { reason, line: Number(line), linepos: Number(linepos), type };
  }

  const short = text.match(SHORT);
  if (short) {
    const [, line, linepos, reason] = short;
    return { reason, line: Number(line), linepos: Number(linepos) };
  }
  return {};
}

export default XMLHelper;
