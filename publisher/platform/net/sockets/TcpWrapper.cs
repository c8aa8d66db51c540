using System.Net.Sockets;

namespace Quenza.Core.Net;

/// <summary>Wraps the members of <see cref="TcpClient"/> that a transport uses, so that the client can be replaced.</summary>
public abstract class TcpWrapperBase
{
    public abstract bool Connected { get; }

    public abstract Stream GetStream();

    public abstract IAsyncResult BeginConnect(string host, int port, AsyncCallback? callback, object? state);

    public abstract void EndConnect(IAsyncResult asyncResult);

    public abstract void Close();
}

/// <summary>Wraps the .NET TCP client.</summary>
public class TcpWrapper(TcpClient client) : TcpWrapperBase
{
    public override bool Connected => client.Connected;

    public override Stream GetStream() => client.GetStream();

    public override IAsyncResult BeginConnect(string host, int port, AsyncCallback? callback, object? state) =>
        client.BeginConnect(host, port, callback, state);

    public override void EndConnect(IAsyncResult asyncResult) => client.EndConnect(asyncResult);

    public override void Close() => client.Close();
}

public abstract class TcpWrapperFactoryBase : IDisposable
{
    public virtual void Dispose()
    {
        Dispose(true);
        GC.SuppressFinalize(this);
    }

    public abstract TcpWrapperBase CreateNewTcpClient();

    protected abstract void Dispose(bool disposing);
}

/// <summary>Creates TCP clients that support IPv4 and IPv6.</summary>
public class TcpWrapperFactory : TcpWrapperFactoryBase
{
    public override TcpWrapperBase CreateNewTcpClient()
    {
        if (!Socket.OSSupportsIPv6)
        {
            return new TcpWrapper(new TcpClient());
        }

        // A dual-mode socket can connect to IPv6 and IPv4 addresses.
        var client = new TcpClient(AddressFamily.InterNetworkV6);
        client.Client.DualMode = true;
        return new TcpWrapper(client);
    }

    protected override void Dispose(bool disposing)
    {
    }
}
