/*
 * Turns the Begin/End callback pairs of a TCP client into tasks that return results instead of
 * throwing. Connect, Read and Write pass their two halves to RunOperation, which completes one
 * task from whichever step finishes or fails. Connect has to succeed first, because the .NET
 * client provides no stream before that, and a read or write then ends as a failed result. Dispose
 * sets a flag that the callbacks share and closes the client.
 */
using System.Text;
using Quenza.Core.Util;

namespace Quenza.Core.Net;

/// <summary>A TCP connection. Can be used from any thread.</summary>
public class TcpTransport : TransportBase
{
    private readonly TcpWrapperBase _client;
    /// <summary>
    /// Volatile, because Dispose can write it on one thread while callbacks read it on another.
    /// </summary>
    private volatile bool _disposed;

    public TcpTransport()
        : this(new TcpWrapperFactory())
    {
    }

    /// <summary>
    /// The transport owns the new client, which is not connected yet, and closes it in Dispose. The
    /// factory is neither kept nor disposed.
    /// </summary>
    public TcpTransport(TcpWrapperFactoryBase factory) => _client = factory.CreateNewTcpClient();

    public override bool Connected => !_disposed && _client.Connected;

    public override bool IsDisposed => _disposed;

    private static ErrorInfo DisposedError => new(error: null, "TcpTransport is disposed");

    /// <summary>
    /// The operation starts on the thread pool, so work that BeginConnect does before it returns
    /// does not hold up the caller. Read and Write start on the calling thread.
    /// </summary>
    public override Task<Result> Connect(string host, int port) => _disposed
        ? Task.FromResult(Result.Error(DisposedError))
        : Task.Run(() => RunOperation(
            callback => _client.BeginConnect(host, port, callback, state: null),
            operation => EndOperation(operation, _client.EndConnect),
            static error => Result.Error(error),
            $"Exception occurred attempting to connect to {host}:{port}",
            $"Error connecting to {host}:{port}"));

    /// <summary>
    /// A read that starts after disposal returns an error. One whose callback runs after disposal
    /// reports 0 bytes without touching the stream, just as if the remote side had closed the
    /// connection.
    /// </summary>
    public override Task<TransportReadResult> Read(byte[] readBuffer, int offset, int size) => _disposed
        ? Task.FromResult(new TransportReadResult(DisposedError))
        : RunOperation(
            callback => _client.GetStream().BeginRead(readBuffer, offset, size, callback, state: null),
            operation => new TransportReadResult(_disposed ? 0 : _client.GetStream().EndRead(operation)),
            static error => new TransportReadResult(error),
            "Exception occured attempting to read.",
            $"Error reading {size} bytes from the input stream.");

    public override Task<Result> Write(byte[] bytes, int offset, int size) => _disposed
        ? Task.FromResult(Result.Error(DisposedError))
        : RunOperation(
            callback => _client.GetStream().BeginWrite(bytes, offset, size, callback, state: null),
            operation => EndOperation(operation, _client.GetStream().EndWrite),
            static error => Result.Error(error),
            "Exception occured attempting to write.",
            "Error writing bytes to the input stream.");

    public override Task<Result> Write(string message)
    {
        var bytes = Encoding.UTF8.GetBytes(message);
        // The size must be the byte count, not the string length: "é" is one character but two
        // bytes.
        return Write(bytes, 0, bytes.Length);
    }

    protected override void Dispose(bool disposing)
    {
        if (!_disposed)
        {
            // Must be set before the client is closed, because closing ends pending operations and
            // their callbacks check this flag.
            _disposed = true;
            if (disposing)
            {
                _client.Close();
            }
        }
    }

    /// <summary>Runs an asynchronous operation. If it throws an exception at any point, the task returns a failed result.</summary>
    private static Task<T> RunOperation<T>(
        Action<AsyncCallback> beginOperation,
        Func<IAsyncResult, T> endOperation,
        Func<ErrorInfo, T> createFailure,
        string startErrorMessage,
        string endErrorMessage)
    {
        var completionSource = new TaskCompletionSource<T>();
        // If the start throws, no callback will follow, so RunStep has to complete the task or the
        // caller would wait forever.
        RunStep(() => beginOperation(OnCompleted), startErrorMessage);
        return completionSource.Task;

        // Runs as the callback, where no caller could catch an exception, so it goes through
        // RunStep too.
        void OnCompleted(IAsyncResult operation) => RunStep(() => completionSource.TrySetResult(endOperation(operation)), endErrorMessage);

        void RunStep(Action step, string errorMessage)
        {
            try
            {
                step();
            }
            catch (Exception e)
            {
                completionSource.TrySetResult(createFailure(new ErrorInfo(error: null, message: errorMessage, exception: e)));
            }
        }
    }

    /// <summary>
    /// After disposal the End call is skipped and the result is still a success, so use Connected
    /// to learn whether the connection is open.
    /// </summary>
    private Result EndOperation(IAsyncResult operation, Action<IAsyncResult> endOperation)
    {
        if (!_disposed)
        {
            endOperation(operation);
        }

        return Result.Success();
    }
}

/// <summary>Creates TCP connections.</summary>
public class TcpTransportFactory : TransportFactoryBase
{
    public static TransportBase CreateTransport(TcpWrapperFactoryBase tcpWrapperFactory) => new TcpTransport(tcpWrapperFactory);

    public override TransportBase CreateTransport() => new TcpTransport();
}
