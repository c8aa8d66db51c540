using Backend;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.CRM;
using Xunit;

namespace Framework.Tests.Integrations;

/// <summary>The groups of players to which marketing counts the player.</summary>
public sealed class SegmentTests : StudioClientTest
{
    private readonly List<string> _ends = [];
    private readonly ICRMUserSegmentationService _service;

    public SegmentTests() => _service = ServiceUtils.LoadDependency<ICRMUserSegmentationService, CRMUserSegmentationService>();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheLastSegmentsThatCameHoldAndAreReported(bool isFarAway)
    {
        if (isFarAway)
        {
            Connect();
        }

        Assert.Empty(_service.GetUserSegments());
        World.Records<string[]>("segments").Set(Player, ["a", "b"]);
        Assert.Equal("done", Fetch());
        _service.GetUserSegments().Clear();
        Assert.Equal(["a", "b"], _service.GetUserSegments());

        World.Faults.Add(new Fault(FaultKind.Refusing) { Times = 1 });
        Assert.Equal("failed", Fetch());
        Assert.Equal(["a", "b"], _service.GetUserSegments());

        World.Records<string[]>("segments").Set(Player, []);
        Assert.Equal("done", Fetch());
        Assert.Empty(_service.GetUserSegments());
        Assert.Equal(["""segment ["a","b"]"""], Events);
    }

    private string Fetch()
    {
        var count = _ends.Count;
        _service.FetchUserSegments(() => _ends.Add("done"), () => _ends.Add("failed"));
        Await(() => _ends.Count > count);
        return _ends[^1];
    }
}
