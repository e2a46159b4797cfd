#include <errno.h>
#include <fcntl.h>
#include <jni.h>
#include <poll.h>
#include <string.h>
#include <termios.h>
#include <unistd.h>

/* Android's Java opens files, but sets no baud rate. */

/* For a line that takes nothing any more. */
#define WRITE_LIMIT_MS 2000

static const struct { jint baud; speed_t speed; } SPEEDS[] = {
    {9600, B9600}, {19200, B19200}, {38400, B38400}, {57600, B57600}, {115200, B115200},
};

static void refuse(JNIEnv *env, int reason) {
  (*env)->ThrowNew(env, (*env)->FindClass(env, "java/io/IOException"), strerror(reason));
}

static int set_up(int port, jint baud) {
  struct termios line;
  if (tcgetattr(port, &line) < 0) return errno;
  cfmakeraw(&line);
  line.c_cflag |= CLOCAL | CREAD;
  line.c_cflag &= ~(CSTOPB | CRTSCTS);
  for (size_t i = 0; i < sizeof SPEEDS / sizeof *SPEEDS; i += 1) {
    if (SPEEDS[i].baud != baud) continue;
    cfsetispeed(&line, SPEEDS[i].speed);
    cfsetospeed(&line, SPEEDS[i].speed);
    return tcsetattr(port, TCSAFLUSH, &line) < 0 ? errno : 0;
  }
  return EINVAL;
}

JNIEXPORT jint JNICALL Java_com_brimel_pos_CustomSerial_openPort(
    JNIEnv *env, jclass module, jstring path, jint baud) {
  const char *name = (*env)->GetStringUTFChars(env, path, NULL);
  int port = open(name, O_RDWR | O_NOCTTY | O_NONBLOCK | O_CLOEXEC);
  int problem = port < 0 ? errno : set_up(port, baud);
  (*env)->ReleaseStringUTFChars(env, path, name);
  if (problem == 0) return port;
  if (port >= 0) close(port);
  refuse(env, problem);
  return -1;
}

JNIEXPORT void JNICALL Java_com_brimel_pos_CustomSerial_writePort(
    JNIEnv *env, jclass module, jint port, jbyteArray bytes) {
  jsize length = (*env)->GetArrayLength(env, bytes);
  jbyte *waiting = (*env)->GetByteArrayElements(env, bytes, NULL);
  int problem = 0;
  for (jsize sent = 0; sent < length && problem == 0;) {
    ssize_t taken = write(port, waiting + sent, length - sent);
    if (taken > 0) sent += taken;
    else if (errno == EAGAIN) {
      struct pollfd line = {port, POLLOUT, 0};
      if (poll(&line, 1, WRITE_LIMIT_MS) == 0) problem = ETIMEDOUT;
    } else if (errno != EINTR) problem = errno;
  }
  (*env)->ReleaseByteArrayElements(env, bytes, waiting, JNI_ABORT);
  if (problem != 0) refuse(env, problem);
}

JNIEXPORT jbyteArray JNICALL Java_com_brimel_pos_CustomSerial_readPort(
    JNIEnv *env, jclass module, jint port, jint limit_ms) {
  jbyte heard[4096];
  struct pollfd line = {port, POLLIN, 0};
  ssize_t length = poll(&line, 1, limit_ms) > 0 ? read(port, heard, sizeof heard) : 0;
  if (length < 0 && errno != EAGAIN && errno != EINTR) {
    refuse(env, errno);
    return NULL;
  }
  if (length < 0) length = 0;
  jbyteArray bytes = (*env)->NewByteArray(env, length);
  (*env)->SetByteArrayRegion(env, bytes, 0, length, heard);
  return bytes;
}

JNIEXPORT void JNICALL Java_com_brimel_pos_CustomSerial_closePort(JNIEnv *env, jclass module, jint port) {
  close(port);
}
