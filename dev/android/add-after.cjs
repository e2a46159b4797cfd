/** Adds a line after one that is there, once. */
module.exports = function addAfter(file, anchor, line) {
  if (file.contents.includes(line)) return;
  if (!file.contents.includes(anchor)) throw new Error(`«${anchor.trim()}» is written in another way now`);
  file.contents = file.contents.replace(anchor, () => `${anchor}${line}`);
};
