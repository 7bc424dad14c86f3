import { html } from 'hono/html';

type Content = ReturnType<typeof html>;

/** A web page for phones. Its style, if any, is part of the content. */
export const createHtmlPage = (title: string, content: Content | Content[]) =>
  html`<!doctype html>
    <html lang="zh-CN">
      <meta charset="utf-8" />
      <meta name="viewport" content="width=device-width, initial-scale=1" />
      <title>${title}</title>
      ${content}
    </html>`;

const FORM_STYLE = html`<style>
  body {
    margin: 0;
    padding: 20px;
    background: #f4f6fa;
    font:
      15px/1.6 system-ui,
      sans-serif;
    color: #1d2433;
  }
  h1 {
    margin: 0 0 4px;
    font-size: 18px;
  }
  p {
    color: #8a93a5;
  }
  fieldset {
    margin: 0 0 12px;
    padding: 12px;
    border: 0;
    border-radius: 12px;
    background: #fff;
  }
  legend {
    float: left;
    width: 100%;
    margin-bottom: 6px;
    color: #8a93a5;
    font-size: 13px;
  }
  label {
    display: block;
    clear: both;
    padding: 6px 0;
  }
  input[type='number'] {
    width: 100%;
    box-sizing: border-box;
    border: 0;
    outline: 0;
    font: 600 28px system-ui;
  }
  button {
    width: 100%;
    height: 46px;
    border: 0;
    border-radius: 23px;
    background: #ff8a34;
    color: #fff;
    font: inherit;
  }
</style>`;
/** A page of rows and forms on white cards, as the fuel and charging companies have them. */
export const createFormPage = (title: string, content: Content) => createHtmlPage(title, html`${FORM_STYLE}${content}`);
