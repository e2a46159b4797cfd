import { expect, test } from 'vitest';
import { htmlToPlainText } from './plain-text';

test.each([
  ['<ul><li>Uno</li><li class="x">Due</li></ul>', '• Uno\n\n• Due'],
  ['<P>Primo<br />riga <b>due</b></P>\t<p>Secondo</p>', 'Primo\nriga due\n\nSecondo'],
  ['<h2>Titolo</h2>\n \r\n\n<p>Testo</p>', 'Titolo\n\nTesto'],
  ['<link><pre>uno</pre>  due', 'uno due'],
  ['<p> &nbsp;</p>', null],
  [null, null],
  [
    '&#8364; &#x20aC; &euro; &#X20AC; &EURO; &constructor; &#x110000;',
    '€ € € &#X20AC; &EURO; &constructor; &#x110000;',
  ],
  ['&lt;b&gt; &amp;lt; 5&nbsp; kg', '<b> &lt; 5\u00A0 kg'],
])('%j reads %j', (html, text) => {
  expect(htmlToPlainText(html)).toBe(text);
});
