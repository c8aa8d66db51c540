using System.Net;
using System.Net.Sockets;
using System.Text;
using Quenza.Core.Net;
using Quenza.Core.Util;
using Xunit;

namespace Publisher.Tests.Net;

public sealed class TransportTests : IDisposable
{
    private readonly TcpListener _server = new(IPAddress.Loopback, 0);

    public TransportTests() => _server.Start();

    public void Dispose() => _server.Dispose();

    [Fact]
    public async Task DataIsTransferredInBothDirections()
    {
        using var transport = new TcpTransportFactory().CreateTransport();
        Assert.True((await transport.Connect("127.0.0.1", ((IPEndPoint)_server.LocalEndpoint).Port)).IsSuccessful);

        using var server = await _server.AcceptTcpClientAsync();
        Assert.True((await transport.Write("")).IsSuccessful);
        Assert.True((await transport.Write("grün")).IsSuccessful);

        var bytes = new byte[5];
        await server.GetStream().ReadExactlyAsync(bytes);
        Assert.Equal("grün", Encoding.UTF8.GetString(bytes));

        await server.GetStream().WriteAsync(bytes);
        Assert.Equal(5, (await transport.Read(bytes, 0, 5)).BytesRead);
        Assert.True(transport.Connected);

        server.Close();
        Assert.Equal(0, (await transport.Read(bytes, 0, 5)).BytesRead);
    }

    [Fact]
    public async Task ErrorsAreReturnedAsResults()
    {
        using var transport = new TcpTransport();
        Assert.Equal("Exception occured attempting to write.", GetErrorMessage(await transport.Write("a")));
        Assert.Equal("Error connecting to 127.0.0.1:1", GetErrorMessage(await transport.Connect("127.0.0.1", 1)));

        transport.Dispose();
        Result[] results = [await transport.Connect("127.0.0.1", 1), await transport.Read([], 0, 0), await transport.Write([], 0, 0)];
        Assert.All(results, static result => Assert.Equal("TcpTransport is disposed", GetErrorMessage(result)));

        static string GetErrorMessage(Result result) => result.ErrorInfo!.Message;
    }

    [Fact]
    public async Task HostNamesAreResolved() =>
        Assert.Contains(IPAddress.Loopback, await new DnsResolver().GetHostAddressesAsync("127.0.0.1"));
}
