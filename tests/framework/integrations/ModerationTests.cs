using Backend;
using Nexo;
using Vrelworks.Framework.Core.Context;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Persistence;
using Vrelworks.Framework.Services.Swiftmote;
using Xunit;

namespace Framework.Tests.Integrations;

/// <summary>Players report each other, and hear what moderators have decided.</summary>
public sealed class ModerationTests : StudioClientTest
{
    private static readonly object Warning = new { state = "WARNED", incidentTag = "incident", reasonId = "rude", isInformed = false };
    private readonly List<string> _states = [];
    private SwiftmoteService _service;

    public ModerationTests()
    {
        ContextBuilder.Create().BeginContext(SwiftmoteServiceConsts.Context.Name).PutData(SwiftmoteServiceConsts.Context.KeyQuenzaAppId, "5120347");
        _service = Start();
    }

    private static IPersistencyService Storage => ServiceLocator.Instance.GetService<IPersistencyService>();

    [Fact]
    public void AReportHoldsForADayAlsoAfterARestart()
    {
        var ends = new List<string>();
        _service.ReportUser(new ReportUserData("fox", "other", null, "en_US", "Fox"), () => ends.Add("done"), code => ends.Add($"{code}"));
        _service.ReportMessage(new ReportMessageData("fox", "other", null, "moo", null, null, null), () => ends.Add("done"), code => ends.Add($"{code}"));
        Await(() => ends.Count == 2);
        Assert.Equal(["10006", "done"], ends.Order());
        Assert.Equal(["report_user_complaints fox other"], Events);

        Host.Now += TimeSpan.FromHours(23);
        _service = Start();
        Assert.False(_service.CanReportUser("fox"));
        Assert.True(_service.CanReportUser("hen") && _service.CanReportGroup("fox"));
        Host.Now += TimeSpan.FromHours(1.01);
        Assert.True(_service.CanReportUser("fox"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhateverIsToldOrAskedIsAnswered(bool isFarAway)
    {
        if (isFarAway)
        {
            Connect();
        }

        var ends = new List<string>();
        World.Records<object>("moderation").Set($"user/{Player}", Warning);
        World.Records<object>("moderation").Set("group/hens", Warning);
        _service.ReportUser(new ReportUserData("fox", "other", null, null, "Fox"), () => ends.Add("user"));
        _service.ReportGroup(new ReportGroupData(null, "other", "foxes", null, null, null, null, null), () => ends.Add("group"));
        _service.ReportMessage(new ReportMessageData(null, "other", "7", "moo", null, null, null), () => ends.Add("message"));
        _service.GetReportCategories(null, _ => ends.Add("categories"), null);
        GetUserState();
        GetGroupState("hens");
        Await(() => ends.Count == 4 && _states.Count == 3);
        Assert.False(_service.CanReportUser("fox") || _service.CanReportGroup("foxes") || _service.CanReportMessage("7"));

        _service.SetUserInformed(null);
        _service.SetGroupInformed("hens");
        Await(() => Events.Count == 5);
        Assert.Contains("report_group_state GET_INFORMED WARNED CLEAR rude", Events);
        GetGroupState("hens");
        Assert.Equal("hens CLEAR", _states[^1]);
    }

    [Fact]
    public void AWarnedPlayerIsFreeOnceHeHasSeenTheWarning()
    {
        World.Records<object>("moderation").Set($"user/{Player}", Warning);
        GetUserState();
        Await(() => _states.Count == 2);
        World.Faults.Add(new Fault(FaultKind.Refusing) { Times = 1, Address = "user/informed" });
        _service.SetUserInformed(null);
        Await(() => Console.All.Exists(static line => line.Contains("setUserIncidentTagInformed failed. Will try again in 60 secs", StringComparison.Ordinal)));
        GetUserState();
        Assert.Equal(["CLEAR ", "WARNED ", "CLEAR informed"], _states);

        // The run ends before the next attempt, so the next run tells the server.
        _service = Start();
        Await(() => Events.Count > 0);
        Assert.Equal(["report_user_state GET_INFORMED WARNED CLEAR rude"], Events);
        Assert.Equal("[]", Storage.GetString("incident_tags_to_inform", ""));
    }

    /// <summary>An answer about an old incident says nothing about the one that followed.</summary>
    [Fact]
    public void AnAnswerAboutAnotherIncidentChangesNothing()
    {
        Storage.SetString("incident_tags_to_inform", """["old"]""", true);
        Storage.SetString("user_state_data", """{"state":"BANNED","incidentTag":"new"}""", true);
        _service = Start();
        Await(() => Storage.GetString("incident_tags_to_inform", "") == "[]");
        _service.GetUserState(state => _states.Add($"{state.state}"), new ReportUserStateData(null));
        Assert.Equal(["BANNED"], _states);
        Assert.Empty(Events);
    }

    [Fact]
    public void OneGroupThatCannotBeReachedHoldsNoOtherBack()
    {
        World.Records<object>("moderation").Set("group/hens", Warning);
        World.Faults.Add(new Fault(FaultKind.Refusing) { Times = 1, Address = "group/get-state" });
        GetGroupState("geese");
        Await(() => Console.All.Exists(static line => line.Contains("syncGroupStateData failed", StringComparison.Ordinal)));
        GetGroupState("hens");
        Await(() => _states.Count == 1);
        GetGroupState("hens");
        GetGroupState("hen");
        Await(() => _states.Count == 3);
        Assert.Equal(["hens WARNED", "hens WARNED", "hen CLEAR"], _states);

        Host.Run(61);
        Await(() => _states.Count == 4);
        Assert.Equal("geese CLEAR", _states[^1]);
    }

    [Theory]
    [InlineData("user_state_data")]
    [InlineData("reported_users_info")]
    [InlineData("reported_groups_info")]
    [InlineData("reported_messages_info")]
    [InlineData("incident_tags_to_inform")]
    [InlineData("incident_tag_payload_to_inform")]
    [InlineData("group_incident_tags_to_inform")]
    public void AnUnreadableRecordIsBegunAnew(string key)
    {
        foreach (var damaged in (string[])["{]", "7", "null"])
        {
            Storage.SetString(key, damaged, true);
            _service = Start();
            Assert.True(_service.CanReportUser("fox"));
            GetUserState();
        }

        Assert.NotEqual("7", Storage.GetString(key, ""));
    }

    [Theory]
    [InlineData("[]")]
    [InlineData("""{"responseTimestamp":"soon"}""")]
    public void AnswersThatNobodyUnderstandsAreFailures(string answer)
    {
        WebGateway.Handler = new Fixed(System.Net.HttpStatusCode.OK, answer);
        var failures = 0;
        var report = new ReportUserData("fox", "other", null, null, null);
        _service.ReportUser(report, static () => Assert.Fail("Nothing was reported."), _ => failures++);
        _service.GetReportCategories(null, static _ => Assert.Fail("There are none."), () => failures++);
        GetUserState();
        GetGroupState("hens");
        Await(() => failures == 2
            && Console.All.Count(static line => line.Contains("Data failed. Will try again in 60 secs", StringComparison.Ordinal)) == 2);
        Assert.True(_service.CanReportUser("fox"));
        Assert.Equal(["CLEAR "], _states);
    }

    [Fact]
    public void TheKindsOfReportsAreAskedOnceForEachLanguage()
    {
        var found = new List<int>();
        _service.GetReportCategories("en_US", categories => found.Add(categories.Count), null);
        _service.GetReportCategories("en_US", static _ => Assert.Fail("Nobody is called meanwhile."), null);
        Await(() => found.Count == 1);
        World.Faults.Add(new Fault(FaultKind.Refusing));
        _service.GetReportCategories("en_US", categories => found.Add(categories.Count), null);
        Assert.Equal([3, 3], found);

        var hasFailed = false;
        _service.GetReportCategories("de_DE", null, () => hasFailed = true);
        Await(() => hasFailed);
    }

    /// <summary>Each one begins as after a restart.</summary>
    private static SwiftmoteService Start()
    {
        var service = new SwiftmoteService();
        foreach (var field in typeof(SwiftmoteService).GetFields(System.Reflection.BindingFlags.Instance | System.Reflection.BindingFlags.NonPublic))
        {
            if (field.IsDefined(typeof(ServiceDependencyAttribute), false))
            {
                field.SetValue(service, ServiceLocator.Instance.GetService(field.FieldType));
            }
        }

        service.Start();
        return service;
    }

    private void GetUserState() =>
        _service.GetUserState(state => _states.Add($"{state.state} {(state.IsInformed ? "informed" : "")}"), new ReportUserStateData(null));

    private void GetGroupState(string group) =>
        _service.GetGroupState(new ReportGroupState(group), state => _states.Add($"{state.groupId} {state.state}"));
}
