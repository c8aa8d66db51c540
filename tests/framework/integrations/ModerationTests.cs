/*
 * Tests the moderation service with a backend that holds incidents for the player and for groups.
 * Tests store records or faults first, then call the service and wait for callbacks, tracked
 * events or console lines before they compare. StartService builds a fresh service on the same
 * storage, so replacing _service acts out a restart and shows what survives one. Stored or cached
 * states are reported during the call itself, which is why some assertions follow a request
 * without waiting.
 */
using Backend;
using Nexo;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Swiftmote;
using Xunit;

namespace Framework.Tests.Integrations;

/// <summary>Tests reports about players, groups and messages, and the decisions of moderators.</summary>
public sealed class ModerationTests : StudioClientTest
{
    /// <summary>
    /// An incident that has not been seen yet, used for the player and for groups alike. Its reason
    /// "rude" reappears at the end of the tracked events.
    /// </summary>
    private static readonly object Warning = new { state = "WARNED", incidentTag = "incident", reasonId = "rude", isInformed = false };

    /// <summary>The states of the player and of groups that the service has reported, in order.</summary>
    private readonly List<string> _reportedStates = [];
    /// <summary>
    /// Not readonly, because tests replace it to simulate a restart.
    /// </summary>
    private SwiftmoteService _service;

    /// <summary>
    /// The app ID is put into the context before the service starts, so that it is available from
    /// the start on.
    /// </summary>
    public ModerationTests()
    {
        ContextBuilder.Create().BeginContext(SwiftmoteServiceConsts.Context.Name).PutData(
            SwiftmoteServiceConsts.Context.KeyQuenzaAppId, "5120347");
        _service = StartService();
    }

    /// <summary>
    /// The storage that the service itself uses, which lets tests plant records before a start and
    /// inspect them afterwards.
    /// </summary>
    private static IPersistencyService Storage => ServiceLocator.Instance.GetService<IPersistencyService>();

    [Fact]
    public void APlayerCannotBeReportedAgainForADay()
    {
        var isReported = false;
        // The block is checked after the success callback, because a report that fails leaves the
        // player reportable.
        _service.ReportUser(CreateReportAboutFox(), () => isReported = true);
        WaitFor(() => isReported);
        Assert.Equal(["report_user_complaints fox other"], TrackedEvents);

        // After 23 hours the block still holds. The new service has no memory of the report, so it
        // must have read it from the storage.
        Host.Now += TimeSpan.FromHours(23);
        _service = StartService();
        Assert.False(_service.CanReportUser("fox"));
        Assert.True(_service.CanReportUser("hen"));
        // A player and a group may share an ID: the report about the player "fox" does not block
        // the group "fox".
        Assert.True(_service.CanReportGroup("fox"));
        // Now 24.01 hours have passed in total, just over the limit of a day.
        Host.Now += TimeSpan.FromHours(1.01);
        Assert.True(_service.CanReportUser("fox"));
    }

    [Fact]
    public void AReportAboutAMessageNeedsItsId()
    {
        // Stays null until the error handler runs, which gives the wait its condition.
        int? errorCode = null;
        _service.ReportMessage(
            new ReportMessageData("fox", "other", reportedMessageId: null, "moo", groupId: null, categories: null, locale: null),
            static () => Assert.Fail("The report is incomplete."),
            code => errorCode = code);
        WaitFor(() => errorCode != null);
        Assert.Equal(Vrelworks.Framework.Core.Network.Rest.RestConsts.RemoteCoreErrorCodes.InvalidRequest, errorCode);
        // A rejected report must not be tracked as if it had been sent.
        Assert.Empty(TrackedEvents);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void AllRequestsGetAResponse(bool isOverNetwork)
    {
        if (isOverNetwork)
        {
            ConnectOverNetwork();
        }

        // The record is stored under the ID of the current player, whose state GetUserState
        // requests by passing null.
        Backend.Records<object>("moderation").Set($"user/{PlayerId}", Warning);
        Backend.Records<object>("moderation").Set("group/hens", Warning);
        var completedRequests = new List<string>();
        _service.ReportUser(CreateReportAboutFox(), () => completedRequests.Add("user"));
        _service.ReportGroup(CreateReportAboutFoxes(), () => completedRequests.Add("group"));
        _service.ReportMessage(CreateReportAboutMessage(), () => completedRequests.Add("message"));
        _service.GetReportCategories(null, _ => completedRequests.Add("categories"), errorHandler: null);
        GetUserState();
        GetGroupState("hens");

        // The state of the player is reported twice: the stored one at once, and then the one from the backend.
        WaitFor(() => completedRequests.Count == 4 && _reportedStates.Count == 3);
        // Each kind of report blocks its own target once it has succeeded.
        Assert.False(_service.CanReportUser("fox"));
        Assert.False(_service.CanReportGroup("foxes"));
        Assert.False(_service.CanReportMessage("7"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WarningsEndWhenThePlayerAndTheGroupHaveSeenThem(bool isOverNetwork)
    {
        if (isOverNetwork)
        {
            ConnectOverNetwork();
        }

        Backend.Records<object>("moderation").Set($"user/{PlayerId}", Warning);
        Backend.Records<object>("moderation").Set("group/hens", Warning);
        GetUserState();
        GetGroupState("hens");

        // The state of the player is reported twice: the stored one at once, and then the one from the backend.
        WaitFor(() => _reportedStates.Count == 3);
        // Both warnings have been loaded by now, so there is an incident to confirm for the player
        // and one for the group. Each confirmation leads to one tracked event.
        _service.SetUserInformed(null);
        _service.SetGroupInformed("hens");
        WaitFor(() => TrackedEvents.Count == 2);
        Assert.Contains("report_group_state GET_INFORMED WARNED CLEAR rude", TrackedEvents);
        // The group is cached as CLEAR after the confirmation, so its callback runs during this
        // call and the last entry can be compared at once.
        GetGroupState("hens");
        Assert.Equal("hens CLEAR", _reportedStates[^1]);
    }

    [Fact]
    public void AWarningEndsWhenThePlayerHasSeenIt()
    {
        Backend.Records<object>("moderation").Set($"user/{PlayerId}", Warning);
        GetUserState();
        WaitFor(() => _reportedStates.Count == 2);
        // Refuses one request, and just the one that confirms the warning, so loading the state is
        // unaffected and the next attempt can succeed.
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Times = 1, Address = "user/informed" });
        _service.SetUserInformed(null);
        // The failure must have been handled before the restart below; otherwise the test would
        // not show that an unsent confirmation is kept.
        WaitFor(() => Console.Contains("setUserIncidentTagInformed failed. Will try again in 60 secs"));
        // The third entry is added during this call. It already says CLEAR although the server has
        // not been told, because the service changes its own state first.
        GetUserState();

        // The service reports the stored state, then the state from the backend, and then that the player has seen the warning.
        Assert.Equal(["CLEAR ", "WARNED ", "CLEAR informed"], _reportedStates);

        // The game ends before the next attempt, so the next start notifies the server.
        _service = StartService();
        WaitFor(() => TrackedEvents.Count > 0);
        // There is a single event although two attempts were made, so the refused one was not
        // tracked.
        Assert.Equal(["report_user_state GET_INFORMED WARNED CLEAR rude"], TrackedEvents);
        // The list of unsent incidents is empty again, so another start has nothing to repeat.
        Assert.Equal("[]", Storage.GetString("incident_tags_to_inform", ""));
    }

    /// <summary>A response about an old incident must not change the state of a newer one.</summary>
    [Fact]
    public void AResponseAboutAnotherIncidentIsIgnored()
    {
        // Sets up a player who is banned for the incident "new" while the confirmation of "old" is
        // still unsent. The start sends it, and the emptied list shows that the response has been
        // processed.
        Storage.SetString("incident_tags_to_inform", """["old"]""", flush: true);
        Storage.SetString("user_state_data", """{"state":"BANNED","incidentTag":"new"}""", flush: true);
        _service = StartService();
        WaitFor(() => Storage.GetString("incident_tags_to_inform", "") == "[]");
        _service.GetUserState(state => _reportedStates.Add($"{state.state}"), new ReportUserStateData(null));
        // Compared directly after the call, so it covers the stored state and not a later answer
        // from the backend.
        Assert.Equal(["BANNED"], _reportedStates);
        // The state did not change, so there is no change to track.
        Assert.Empty(TrackedEvents);
    }

    [Fact]
    public void AnUnreachableGroupDoesNotBlockOthers()
    {
        Backend.Records<object>("moderation").Set("group/hens", Warning);
        // The fault is used up by the first matching request. The geese must therefore fail before
        // the hens are requested, and the wait for the console line ensures this.
        Backend.Faults.Add(new Fault(FaultKind.Refusing) { Times = 1, Address = "group/get-state" });
        GetGroupState("geese");
        WaitFor(() => Console.Contains("syncGroupStateData failed"));
        GetGroupState("hens");
        WaitFor(() => _reportedStates.Count == 1);

        // The state of the hens is cached now, so the second request reports it at once.
        GetGroupState("hens");
        GetGroupState("cows");
        WaitFor(() => _reportedStates.Count == 3);
        // One fresh and one cached answer for the hens, then the cows, which have no record and so
        // count as CLEAR.
        Assert.Equal(["hens WARNED", "hens WARNED", "cows CLEAR"], _reportedStates);

        // The failed request is repeated after one minute.
        Host.Run(61);
        WaitFor(() => _reportedStates.Count == 4);
        Assert.Equal("geese CLEAR", _reportedStates[^1]);
    }

    /// <summary>
    /// Each case damages one record of the storage and leaves the others alone.
    /// </summary>
    [Theory]
    [InlineData("user_state_data")]
    [InlineData("reported_users_info")]
    [InlineData("reported_groups_info")]
    [InlineData("reported_messages_info")]
    [InlineData("incident_tags_to_inform")]
    [InlineData("incident_tag_payload_to_inform")]
    [InlineData("group_incident_tags_to_inform")]
    public void UnreadableRecordsAreReplaced(string storageKey)
    {
        // The text "null" is an empty record, so it may remain in the storage.
        string[] unreadableRecords = ["{]", "7"];
        // "{]" is not valid JSON, while "7" is valid but not of the expected type. "null" is tried
        // too, but is left out of the texts that must disappear.
        foreach (var storedRecord in (string[])[.. unreadableRecords, "null"])
        {
            // The record must be in place before the start for the new service to come across it.
            Storage.SetString(storageKey, storedRecord, flush: true);
            _service = StartService();
            // An unreadable record counts as no earlier report, so it must not block new ones.
            Assert.True(_service.CanReportUser("fox"));
            GetUserState();
            Assert.DoesNotContain(Storage.GetString(storageKey, ""), unreadableRecords);
        }
    }

    /// <summary>
    /// Both responses arrive with status OK, so the failure has to be found in the body: one is an
    /// array, the other has a timestamp that is no number.
    /// </summary>
    [Theory]
    [InlineData("[]")]
    [InlineData("""{"responseTimestamp":"soon"}""")]
    public void UnreadableResponsesAreFailures(string response)
    {
        SharedHttp.Handler = new FixedResponseHandler(System.Net.HttpStatusCode.OK, response);
        var failureCount = 0;
        _service.ReportUser(CreateReportAboutFox(), static () => Assert.Fail("Nothing was reported."), _ => failureCount++);
        _service.GetReportCategories(null, static _ => Assert.Fail("There are none."), () => failureCount++);
        GetUserState();
        GetGroupState("hens");

        // The requests for the states are repeated later, so they report no failure.
        WaitFor(() => failureCount == 2 && Console.Lines.Count(static line => line.Contains(
            "Data failed. Will try again in 60 secs", StringComparison.Ordinal)) == 2);
        // The failed report was not recorded, so the player can try again.
        Assert.True(_service.CanReportUser("fox"));

        // This is the stored state of the player.
        Assert.Equal(["CLEAR "], _reportedStates);
    }

    [Fact]
    public void ReportCategoriesAreFetchedOncePerLanguage()
    {
        const int categoryCount = 3;
        var categoryCounts = new List<int>();
        _service.GetReportCategories("en_US", categories => categoryCounts.Add(categories.Count), errorHandler: null);
        // Sent while the first request is still running. It must stay before the wait, since
        // afterwards it would be answered from the cache and fail the test.
        _service.GetReportCategories("en_US", static _ => Assert.Fail("Calls during a request are ignored."), errorHandler: null);
        WaitFor(() => categoryCounts.Count == 1);

        // The backend no longer responds, but the categories are cached.
        Backend.Faults.Add(new Fault(FaultKind.Refusing));
        _service.GetReportCategories("en_US", categories => categoryCounts.Add(categories.Count), errorHandler: null);
        // No wait is needed, as the cache answers during the call. The list would hold a third
        // entry if the ignored call had been answered later.
        Assert.Equal([categoryCount, categoryCount], categoryCounts);

        // The cache holds categories by language, so "de_DE" has to ask the backend, which now
        // refuses.
        var hasOtherLanguageFailed = false;
        _service.GetReportCategories("de_DE", successHandler: null, () => hasOtherLanguageFailed = true);
        WaitFor(() => hasOtherLanguageFailed);
    }

    /// <summary>
    /// Names just the group, without a player, so the block it causes can be traced to "foxes".
    /// </summary>
    private static ReportGroupData CreateReportAboutFoxes() => new(
        reportedUserId: null,
        "other",
        groupId: "foxes",
        categories: null,
        locale: null,
        groupName: null,
        groupDescription: null,
        groupMessage: null);

    /// <summary>
    /// The message ID "7" is what CanReportMessage is asked about later.
    /// </summary>
    private static ReportMessageData CreateReportAboutMessage() => new(
        reportedUserId: null, "other", reportedMessageId: "7", messageText: "moo", groupId: null, categories: null, locale: null);

    private static ReportUserData CreateReportAboutFox() => new("fox", "other", categories: null, locale: null, username: "Fox");

    /// <summary>Creates and starts the service as if the game had just been restarted.</summary>
    private static SwiftmoteService StartService()
    {
        // The service is created by hand, so its dependencies are filled in here from the locator.
        // They come from the same locator on each start, which is how stored records outlive a
        // restart.
        var service = new SwiftmoteService();
        // Reflection returns the non-public instance fields of the class, but not private fields
        // that a base class declares.
        var fields = typeof(SwiftmoteService).GetFields(System.Reflection.BindingFlags.Instance | System.Reflection.BindingFlags.NonPublic);
        foreach (var field in fields)
        {
            if (field.IsDefined(typeof(ServiceDependencyAttribute), false))
            {
                field.SetValue(service, ServiceLocator.Instance.GetService(field.FieldType));
            }
        }

        // Must follow the injection, because the start already reads stored records and sends
        // unsent confirmations.
        service.Start();
        return service;
    }

    /// <summary>
    /// A state that has not been seen leaves a trailing blank, as in "WARNED ", which the expected
    /// texts include.
    /// </summary>
    private void GetUserState() =>
        _service.GetUserState(
            state => _reportedStates.Add($"{state.state} {(state.IsInformed ? "informed" : "")}"), new ReportUserStateData(null));

    /// <summary>
    /// Puts the group first, as in "hens WARNED", so that entries of several groups in the shared
    /// list can be told apart.
    /// </summary>
    private void GetGroupState(string group) =>
        _service.GetGroupState(new ReportGroupState(group), state => _reportedStates.Add($"{state.groupId} {state.state}"));
}
