using Backend;
using Nexo;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.Instruments;
using Xunit;

namespace Framework.Tests.Integrations;

/// <summary>How the studio's servers see a device.</summary>
public sealed class InstrumentsTests : StudioClientTest
{
    private readonly IInstrumentsService _service = ServiceUtils.LoadDependency<IInstrumentsService, InstrumentsService>();
    private readonly List<string> _ends = [];

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheDeviceLearnsItsAddressPlaceAndTheTime(bool isFarAway)
    {
        if (isFarAway)
        {
            Connect();
        }

        Ask();
        Await(() => _ends.Count == 3);
        Assert.Equal([$"{Host.Now.ToUnixTimeSeconds()}", "192.0.2.1", "192.0.2.1 NZ -37.81,175.77"], _ends.Order());
    }

    [Theory]
    [InlineData(FaultKind.Refusing)]
    [InlineData(FaultKind.Broken)]
    public void AFailureIsToldOnce(FaultKind fault)
    {
        World.Faults.Add(new Fault(fault));
        Ask();
        Await(() => _ends.Count == 3);
        Assert.Equal(["failed", "failed", "failed"], _ends);
    }

    [Theory]
    [InlineData("[]", "failed")]
    [InlineData("""{"ipAddress":[1],"responseTimestamp":"soon"}""", "failed")]
    [InlineData("""{"ipAddress":"","country":"NZ"}""", "0")]
    public void AnAnswerThatSaysNothingIsAFailure(string answer, string time)
    {
        WebGateway.Handler = new Fixed(System.Net.HttpStatusCode.OK, answer);
        Ask();
        Await(() => _ends.Count == 3);
        Assert.Equal([time, "failed", "failed"], _ends.Order());
    }

    private void Ask()
    {
        _service.GetPublicIp(_ends.Add, Fail);
        _service.GetPublicIpAndLocation((address, country, location) => _ends.Add($"{address} {country} {location}"), Fail);
        _service.GetServerTimestamp(time => _ends.Add($"{time}"), Fail);
    }

    private void Fail() => _ends.Add("failed");
}
