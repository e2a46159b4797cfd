/** "«Filtro»: in questa unità la quantità è un numero intero." */
export const namedProblem = (name: string, problem: string): string =>
  `«${name}»: ${problem.charAt(0).toLowerCase()}${problem.slice(1)}`;
