/*
 * Shoots the page with box=1100 twice, first without and then with the closed flag.
 */
import { open } from './drive';
const { shot, close } = await open('?box=1100', [1280, 1000]);
await shot('box');
await close();
const b = await open('?closed&box=1100', [1280, 1000]);
await b.shot('box-closed');
await b.close();
