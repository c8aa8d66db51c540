using Quenza.Core.Util;

namespace Quenza.Core.Net;

/// <summary>A connection over which bytes go both ways. A failure is a result, never an exception.</summary>
public abstract class TransportBase : IDisposable
{
    public abstract bool Connected { get; }

    public abstract bool IsDisposed { get; }

    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    public abstract Task<Result> Connect(string host, int port);

    /// <summary>Waits for some bytes; none came when the other side has closed the connection.</summary>
    public abstract Task<TransportReadResult> Read(byte[] readBuffer, int offset, int size);

    public abstract Task<Result> Write(byte[] bytes, int offset, int size);

    /// <summary>Writes a text as UTF-8.</summary>
    public abstract Task<Result> Write(string message);

    protected abstract void Dispose(bool disposing);
}

/// <summary>How many bytes were read.</summary>
public class TransportReadResult : Result
{
    public TransportReadResult(ErrorInfo errorInfo)
        : base(errorInfo)
    {
    }

    public TransportReadResult(int bytesRead) => BytesRead = bytesRead;

    public int BytesRead { get; }
}

/// <summary>Makes connections.</summary>
public abstract class TransportFactoryBase
{
    public abstract TransportBase CreateTransport();
}
