/**
 * The months of the calendar that Saudi Arabia publishes, and that people who use an Islamic calendar
 * read elsewhere on their device. They follow the moon by a table, not by a rule.
 */

const FIRST_YEAR = 1300;

/** The day on which that year begins: 12 November 1882. */
const FIRST_DAY = -31_826;

/** Three digits for each year up to 1600, with a bit for each month: 1 for 30 days, 0 for 29. */
const LENGTHS = `
  aaad54ec96d46ea36caad5556a9792ba95d4ada55cd2d69574ab54b6a5ad4aea4f51768b6a5ad52d695b49da4d
  d26d955ac9b62baa5b52ba956caae92f49762b6956acaba4bd25d92dc96d54daa5b52ba55b49b655729754b6a3
  752b6556aaab52bc95d4ada55caad69574ab94baa5b52b6a5752768b745b5555a95b49da4dd26e936aaad54db2
  5d52da95b4aba55b49b64b715b4ab5a55d25e92ec96d4ae996b4aba93d49da4db2ab94baa5b52ba95b2ab5555c
  4bd23d91da95b4ab5a56d2b693b49b6556a9754b6a56caad555b29b92ba95d4ada55aaab595749764baa5b52b6
  a56e4db25b52b6a5ad2ae92f49764b6a56acad655d49da4dd16d955aa5b52da95b4ad5956ca6e4aea4f52b6956
  aaab54bd25d92ea96d4ada95b4aba55b29b54d6a97547693749b5556aa6b52ba8bd46da35caad64db26b94baa5
  b52b695751768b725b52b5655b49da4ed16d8b6aa6d52da95d4ada95b4ab653729762ba95b2ab5555b25d92ec9
  6d2ae956b4aba55d29d54daa9b54baa3b49ba4daaaad52da95d45ea2ec9ad556b26b94baa5d52da95b52ba8bb4
  5b92da95ab4ada4ed16e8b6a56d535695d4ada8dd46da55b29d62bb15b4ab955aaaae92ec8f5276956aaad655d
  29d
`;

let starts: number[] | undefined;

const ummAlQura = {
  /** The day on which a month begins, counted from 0 and on into later years, where the table has it. */
  startOfMonth(year: number, month: number): number | undefined {
    return monthStarts()[(year - FIRST_YEAR) * 12 + month];
  },

  /** The month that holds a day, where the table has it. */
  monthOf(day: number): { year: number; month: number; start: number } | undefined {
    const begins = monthStarts();
    if (!(day >= FIRST_DAY && day < begins.at(-1)!)) {
      return undefined;
    }

    // no run of months is so long that this goes too far
    let index = Math.floor((day - FIRST_DAY) / 30);
    while (begins[index + 1] <= day) {
      index += 1;
    }
    return { year: FIRST_YEAR + Math.floor(index / 12), month: index % 12, start: begins[index] };
  },
};

/** Of each month, and of the first one after the table. */
function monthStarts(): number[] {
  if (!starts) {
    starts = [FIRST_DAY];
    for (const digit of LENGTHS.replace(/\s/g, '')) {
      for (const bit of Number.parseInt(digit, 16).toString(2).padStart(4, '0')) {
        starts.push(starts.at(-1)! + 29 + Number(bit));
      }
    }
  }
  return starts;
}

export default ummAlQura;
