using Backend;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.CRM;
using Xunit;

namespace Framework.Tests.Integrations;

/// <summary>Tests that the player's latest marketing segments are stored and reported.</summary>
public sealed class SegmentTests : StudioClientTest
{
    private readonly List<string> _results = [];
    private readonly ICRMUserSegmentationService _service;

    public SegmentTests() => _service = ServiceUtils.LoadDependency<ICRMUserSegmentationService, CRMUserSegmentationService>();

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void TheLatestSegmentsAreStoredAndReported(bool isOverNetwork)
    {
        if (isOverNetwork)
        {
            ConnectOverNetwork();
        }

        Assert.Empty(_service.GetUserSegments());
        Backend.Records<string[]>("segments").Set(PlayerId, ["a", "b"]);
        Assert.Equal("done", FetchSegments());
        _service.GetUserSegments().Clear();
        Assert.Equal(["a", "b"], _service.GetUserSegments());

        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Times = 1 });
        Assert.Equal("failed", FetchSegments());
        Assert.Equal(["a", "b"], _service.GetUserSegments());

        Backend.Records<string[]>("segments").Set(PlayerId, []);
        Assert.Equal("done", FetchSegments());
        Assert.Empty(_service.GetUserSegments());
        Assert.Equal(["""segment ["a","b"]"""], TrackedEvents);
    }

    private string FetchSegments()
    {
        var count = _results.Count;
        _service.FetchUserSegments(() => _results.Add("done"), () => _results.Add("failed"));
        WaitFor(() => _results.Count > count);
        return _results[^1];
    }
}
