/**
 * Draws video frames with WebGL, leaving the conversion from YUV to RGB to the graphics chip.
 * Setup compiles the two shaders, ties the corner lists to their attributes and binds one texture
 * per colour plane to its own unit. All of this stays bound in the context, so drawing a frame
 * only uploads three planes and paints one quad. A restored context has lost that state, and the
 * same setup runs again.
 */
const VERTEX = `
attribute lowp vec4 a_vertexPosition;
attribute vec2 a_texturePosition;
varying vec2 v_texCoord;
void main() {
  gl_Position = a_vertexPosition;
  v_texCoord = a_texturePosition;
}`;
/** Converts the picture from YUV (BT.601, studio range) to RGB. */
const FRAGMENT = `
precision lowp float;
uniform sampler2D samplerY, samplerU, samplerV;
varying vec2 v_texCoord;
void main() {
  float y = texture2D(samplerY, v_texCoord).r * 1.1643828125;
  float u = texture2D(samplerU, v_texCoord).r;
  float v = texture2D(samplerV, v_texCoord).r;
  gl_FragColor = vec4(
    y + 1.59602734375 * v - 0.870787598,
    y - 0.39176171875 * u - 0.81296875 * v + 0.52959375,
    y + 2.01723046875 * u - 1.081389160375,
    1.0);
}`;
/**
 * The index is the texture unit, and `renderImg` uploads Y, U and V to units 0, 1 and 2. Another
 * order here would mix up the colours.
 */
const PLANES = ['samplerY', 'samplerU', 'samplerV'];
/** A quad over the whole canvas, the first row of the picture on top. */
const CORNERS = [1, 1, 0, -1, 1, 0, 1, -1, 0, -1, -1, 0];
/**
 * Pairs belong to the triples of `CORNERS` in the same order: the top right corner (1, 1) gets (1,
 * 0). Row 0 of a texture is the first one uploaded, hence 0 at the top.
 */
const TEXTURE_CORNERS = [1, 0, 0, 0, 1, 1, 0, 1];

/**
 * Draws raw video frames (planar YUV 4:2:0) on a canvas, stretched over all of it. Without a graphics context it does
 * nothing.
 */
export class WebglScreen {
  private gl: WebGLRenderingContext | null;

  constructor(private canvas: HTMLCanvasElement) {
    this.gl = canvas.getContext('webgl') ?? (canvas.getContext('experimental-webgl') as WebGLRenderingContext | null);
    this.start();
    // A background app may lose its WebGL context, and gets it back empty.
    canvas.addEventListener('webglcontextlost', event => event.preventDefault());
    // The event comes only if the default action of `webglcontextlost` was prevented. Programs,
    // buffers and textures of the lost context are invalid by then.
    canvas.addEventListener('webglcontextrestored', () => this.start());
  }

  private start() {
    const { gl } = this;
    if (!gl) return console.warn('gl not support！');
    // The planes have no padding between rows. With the default of 4, a chroma row of 323 bytes
    // would be read as 324 and the picture would slant.
    gl.pixelStorei(gl.UNPACK_ALIGNMENT, 1);
    const program = this.createProgram(gl);
    if (!program) return;
    this.setAttribute(gl, gl.getAttribLocation(program, 'a_vertexPosition'), CORNERS, 3);
    this.setAttribute(gl, gl.getAttribLocation(program, 'a_texturePosition'), TEXTURE_CORNERS, 2);
    PLANES.forEach((name, unit) => {
      gl.activeTexture(gl.TEXTURE0 + unit);
      gl.bindTexture(gl.TEXTURE_2D, gl.createTexture());
      // WebGL 1 samples textures whose sides aren't powers of two, such as 640 × 480, only with
      // clamped edges and without mipmaps. The default settings would give black.
      for (const side of [gl.TEXTURE_WRAP_S, gl.TEXTURE_WRAP_T])
        gl.texParameteri(gl.TEXTURE_2D, side, gl.CLAMP_TO_EDGE);
      for (const filter of [gl.TEXTURE_MIN_FILTER, gl.TEXTURE_MAG_FILTER])
        gl.texParameteri(gl.TEXTURE_2D, filter, gl.LINEAR);
      // Applies to the program in use, so `createProgram` has to have called `useProgram` before.
      gl.uniform1i(gl.getUniformLocation(program, name), unit);
    });
  }

  private createProgram(gl: WebGLRenderingContext) {
    const program = gl.createProgram();
    for (const [type, source] of [
      [gl.VERTEX_SHADER, VERTEX],
      [gl.FRAGMENT_SHADER, FRAGMENT],
    ] as const) {
      const shader = gl.createShader(type);
      // `createShader` gives null while the context is lost.
      if (!shader) return undefined;
      gl.shaderSource(shader, source);
      gl.compileShader(shader);
      if (!gl.getShaderParameter(shader, gl.COMPILE_STATUS))
        return void console.error('could not compile shader', gl.getShaderInfoLog(shader));
      gl.attachShader(program, shader);
    }
    gl.linkProgram(program);
    gl.useProgram(program);
    if (!gl.getProgramParameter(program, gl.LINK_STATUS))
      return void console.error('program fail to link', gl.getProgramInfoLog(program));
    return program;
  }

  /**
   * `vertexAttribPointer` remembers the buffer bound at that moment, so the next attribute can
   * bind its own without disturbing this one.
   */
  private setAttribute(
    gl: WebGLRenderingContext,
    attributeLocation: number,
    values: number[],
    valuesPerCorner: number,
  ) {
    gl.bindBuffer(gl.ARRAY_BUFFER, gl.createBuffer());
    gl.bufferData(gl.ARRAY_BUFFER, new Float32Array(values), gl.STATIC_DRAW);
    gl.vertexAttribPointer(attributeLocation, valuesPerCorner, gl.FLOAT, false, 0, 0);
    gl.enableVertexAttribArray(attributeLocation);
  }

  /**
   * Expects the Y plane, then U, then V, without gaps. For 640 × 480 that is Y from 0, U from
   * 307,200 and V from 384,000, up to 460,800.
   */
  renderImg(width: number, height: number, data: Uint8Array) {
    const { gl, canvas } = this;
    if (!gl) return;
    // Set for each frame, because the viewport doesn't follow when the canvas changes its size.
    gl.viewport(0, 0, canvas.width, canvas.height);
    gl.clearColor(0, 0, 0, 0);
    gl.clear(gl.COLOR_BUFFER_BIT);
    const luma = width * height;
    const halfWidth = width >> 1;
    const halfHeight = height >> 1;
    const chroma = halfWidth * halfHeight;
    // `subarray` gives a view, so no plane is copied before the upload. The active unit decides
    // which of the textures bound in `start` is filled.
    const upload = (unit: number, planeWidth: number, planeHeight: number, from: number, to?: number) => {
      const { TEXTURE_2D, LUMINANCE, UNSIGNED_BYTE } = gl;
      const plane = data.subarray(from, to);
      gl.activeTexture(gl.TEXTURE0 + unit);
      gl.texImage2D(TEXTURE_2D, 0, LUMINANCE, planeWidth, planeHeight, 0, LUMINANCE, UNSIGNED_BYTE, plane);
    };
    upload(0, width, height, 0, luma);
    upload(1, halfWidth, halfHeight, luma, luma + chroma);
    upload(2, halfWidth, halfHeight, luma + chroma);
    gl.drawArrays(gl.TRIANGLE_STRIP, 0, 4);
  }
}
