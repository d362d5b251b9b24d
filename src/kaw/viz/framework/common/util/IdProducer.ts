let next = 1;

/** The one counter of all charts: 1, 2, 3 and so on. */
const IdProducer = {
  get(): number {
    return next++;
  },
};

export default IdProducer;
