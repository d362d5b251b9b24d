/**
 * Compares texts as searches do, for which the case of letters doesn't matter. In Turkish "İ" is the
 * capital of "i", and "I" that of "ı"; elsewhere "I" is the capital of "i". Names of either kind are
 * found in any language, as keyboards and data of both kinds are in use. The kind of apostrophe doesn't
 * matter either: the keyboard of a computer has the plain one, while phones and mails write "L’Aquila".
 */
const ignoringCase = {
  isSame: comparing((text, other) => joined(text) === joined(other)),
  /** Callers go on behind the start, so accents that stand apart stay so. */
  startsWith: comparing((text, start) => text.startsWith(start)),
  includes: comparing((text, part) => joined(text).includes(joined(part))),
};

export default ignoringCase;

function comparing(test: (text: string, other: string) => boolean) {
  return (...texts: [string, string]): boolean => {
    const [text, other] = texts.map((each) => each.replace(/[\u2019\u02bc]/g, "'"));
    return (
      test(toLowerCase(text), toLowerCase(other)) ||
      (/[İı]/.test(text + other) &&
        test(text.toLocaleLowerCase('tr'), other.toLocaleLowerCase('tr')))
    );
  };
}

/** Some keyboards, as those of Vietnam, give a letter and its accent apart, and so does what is stored with them. */
const joined = (text: string) => text.normalize('NFC');

/** The text keeps its length: by the general rule "İ" becomes two characters. */
function toLowerCase(text: string): string {
  return text.replaceAll('İ', 'i').toLowerCase();
}
