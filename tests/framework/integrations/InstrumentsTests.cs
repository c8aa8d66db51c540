using Backend;
using Nexo;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Instruments;
using Xunit;

namespace Framework.Tests.Integrations;

/// <summary>Tests the device information that the studio's servers return.</summary>
public sealed class InstrumentsTests : StudioClientTest
{
    private readonly IInstrumentsService _service = ServiceUtils.LoadDependency<IInstrumentsService, InstrumentsService>();

    /// <summary>The results of all requests: the requested data or "failed".</summary>
    private readonly List<string> _results = [];

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheDeviceReceivesItsAddressLocationAndTime(bool isOverNetwork)
    {
        if (isOverNetwork)
        {
            ConnectOverNetwork();
        }

        var expectedTime = $"{Host.Now.ToUnixTimeSeconds()}";
        RequestAllData();
        WaitFor(() => _results.Count == 3);

        // This is the location that the backend returns by default. The responses may arrive in any order.
        string[] expectedResults = [expectedTime, "192.0.2.1", "192.0.2.1 NZ -37.81,175.77"];
        Assert.Equal(expectedResults.Order(), _results.Order());
    }

    [Theory]
    [InlineData(FaultKind.Refusing)]
    [InlineData(FaultKind.Broken)]
    public void EachFailureIsReportedOnce(FaultKind fault)
    {
        Backend.Faults.Add(new Fault(fault));
        RequestAllData();
        WaitFor(() => _results.Count == 3);
        Assert.Equal(["failed", "failed", "failed"], _results);
    }

    /// <summary>The time is 0 if a readable response does not contain it. Missing addresses are failures.</summary>
    [Theory]
    [InlineData("[]", "failed")]
    [InlineData("""{"ipAddress":[1],"responseTimestamp":"soon"}""", "failed")]
    [InlineData("""{"ipAddress":"","country":"NZ"}""", "0")]
    public void AnEmptyResponseIsAFailure(string response, string expectedTime)
    {
        SharedHttp.Handler = new FixedResponseHandler(System.Net.HttpStatusCode.OK, response);
        RequestAllData();
        WaitFor(() => _results.Count == 3);
        Assert.Equal([expectedTime, "failed", "failed"], _results.Order());
    }

    private void RequestAllData()
    {
        _service.GetPublicIp(_results.Add, OnFailure);
        _service.GetPublicIpAndLocation((address, country, location) => _results.Add($"{address} {country} {location}"), OnFailure);
        _service.GetServerTimestamp(time => _results.Add($"{time}"), OnFailure);
    }

    private void OnFailure() => _results.Add("failed");
}
