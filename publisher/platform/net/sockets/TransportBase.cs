using Quenza.Core.Util;

namespace Quenza.Core.Net;

/// <summary>Base class of bidirectional network connections. Failures are returned as results, not thrown.</summary>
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

    /// <summary>Waits for data. The result has 0 bytes if the remote side has closed the connection.</summary>
    public abstract Task<TransportReadResult> Read(byte[] readBuffer, int offset, int size);

    public abstract Task<Result> Write(byte[] bytes, int offset, int size);

    /// <summary>Sends a string as UTF-8.</summary>
    public abstract Task<Result> Write(string message);

    protected abstract void Dispose(bool disposing);
}

/// <summary>The number of bytes read, or an error.</summary>
public class TransportReadResult : Result
{
    public TransportReadResult(ErrorInfo errorInfo)
        : base(errorInfo)
    {
    }

    public TransportReadResult(int bytesRead) => BytesRead = bytesRead;

    public int BytesRead { get; }
}

/// <summary>Creates network connections, which are closed until <see cref="TransportBase.Connect"/> is called.</summary>
public abstract class TransportFactoryBase
{
    public abstract TransportBase CreateTransport();
}
