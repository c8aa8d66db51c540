/*
 * Checks a TCP transport against a real listener on the loopback address, and checks that failures
 * come back as results instead of exceptions. The listener starts before each test and is disposed
 * after it, but only the transfer test connects to it.
 */
using System.Net;
using System.Net.Sockets;
using System.Text;
using Quenza.Core.Net;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Net;

public sealed class TransportTests : IDisposable
{
    /// <summary>
    /// Port 0 lets the system pick a free port, so the real number is known only after Start and is
    /// read from LocalEndpoint.
    /// </summary>
    private readonly TcpListener _server = new(IPAddress.Loopback, 0);

    public TransportTests() => _server.Start();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task DataIsTransferredInBothDirections()
    {
        using var transport = new TcpTransportFactory().CreateTransport();
        var port = ((IPEndPoint)_server.LocalEndpoint).Port;
        // Succeeds before the server accepts, because the listener already queues incoming
        // connections.
        Assert.True((await transport.Connect("127.0.0.1", port)).IsSuccessful);

        using var serverConnection = await _server.AcceptTcpClientAsync();
        var serverStream = serverConnection.GetStream();
        // Writing nothing succeeds and must send no bytes, or the comparison below would be
        // shifted.
        Assert.True((await transport.Write("")).IsSuccessful);
        Assert.True((await transport.Write("grün")).IsSuccessful);

        // Five bytes for four characters, since "ü" takes two in UTF-8.
        var bytes = new byte["grün"u8.Length];
        await serverStream.ReadExactlyAsync(bytes);
        Assert.Equal("grün", Encoding.UTF8.GetString(bytes));

        await serverStream.WriteAsync(bytes);
        Assert.Equal(bytes.Length, (await transport.Read(bytes, 0, bytes.Length)).BytesRead);
        Assert.True(transport.Connected);

        serverConnection.Close();
        // Zero bytes mark the end of the stream after the other side has closed.
        Assert.Equal(0, (await transport.Read(bytes, 0, bytes.Length)).BytesRead);
    }

    [Fact]
    public async Task ErrorsAreReturnedAsResults()
    {
        // No server listens on port 1.
        using var transport = new TcpTransport();
        // Written before any connection exists.
        Assert.Equal("Exception occured attempting to write.", GetErrorMessage(await transport.Write("a")));
        Assert.Equal("Error connecting to 127.0.0.1:1", GetErrorMessage(await transport.Connect("127.0.0.1", 1)));
    }

    [Fact]
    public async Task ADisposedTransportReturnsErrors()
    {
        var transport = new TcpTransport();
        transport.Dispose();
        Assert.Equal("TcpTransport is disposed", GetErrorMessage(await transport.Connect("127.0.0.1", 1)));
        Assert.Equal("TcpTransport is disposed", GetErrorMessage(await transport.Read([], 0, 0)));
        Assert.Equal("TcpTransport is disposed", GetErrorMessage(await transport.Write([], 0, 0)));
    }

    private static string GetErrorMessage(Result result) => result.ErrorInfo!.Message;

    [Fact]
    public async Task AnIpAddressIsAcceptedAsAHostName() =>
        Assert.Contains(IPAddress.Loopback, await new DnsResolver().GetHostAddressesAsync("127.0.0.1"));
}
