/*
 * Checks how the segmentation service fetches the player's segments from the embedded backend,
 * keeps them, and reports them to analytics. The tests write segments for the current player,
 * fetch them through a helper that waits for the callback, and then read the stored list and the
 * tracked events.
 */
using Backend;
using Vrelworks.Framework.Core.Services.Utils;
using Vrelworks.Framework.Services.CRM;
using Xunit;

namespace Framework.Tests.Integrations;

/// <summary>Tests that the player's latest marketing segments are stored and reported.</summary>
public sealed class SegmentTests : StudioClientTest
{
    private readonly List<bool> _fetchResults = [];
    private readonly ICRMUserSegmentationService _service;

    /// <summary>
    /// The base constructor runs first, so the backend and the common services are ready when this
    /// service is loaded.
    /// </summary>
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

        // Before the first fetch the service returns an empty list, not null.
        Assert.Empty(_service.GetUserSegments());
        Backend.Records<string[]>("segments").Set(PlayerId, ["a", "b"]);
        Assert.True(FetchSegments());
        Assert.Equal(["a", "b"], _service.GetUserSegments());

        // A failed request does not change the segments.
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Times = 1 });
        // The fault applies to one request, so the next fetch works again.
        Assert.False(FetchSegments());
        Assert.Equal(["a", "b"], _service.GetUserSegments());

        // An empty list from a successful request replaces the stored segments, whereas a failure
        // keeps them.
        Backend.Records<string[]>("segments").Set(PlayerId, []);
        Assert.True(FetchSegments());
        Assert.Empty(_service.GetUserSegments());

        // Empty lists are not reported.
        Assert.Equal(["""segment ["a","b"]"""], TrackedEvents);
    }

    [Fact]
    public void TheCallerReceivesACopyOfTheSegments()
    {
        Backend.Records<string[]>("segments").Set(PlayerId, ["a", "b"]);
        Assert.True(FetchSegments());
        // If the service returned its own list, this would also erase the stored segments.
        _service.GetUserSegments().Clear();
        Assert.Equal(["a", "b"], _service.GetUserSegments());
    }

    /// <summary>Fetches the segments and returns whether this succeeded.</summary>
    private bool FetchSegments()
    {
        // The count is taken before the request, so a callback that arrives at once is noticed
        // too, and results of earlier fetches are not mistaken for the new one.
        var previousCount = _fetchResults.Count;
        _service.FetchUserSegments(() => _fetchResults.Add(true), () => _fetchResults.Add(false));
        WaitFor(() => _fetchResults.Count > previousCount);
        return _fetchResults[^1];
    }
}
