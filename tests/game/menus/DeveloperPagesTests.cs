using System.Collections.Concurrent;
using System.Text.Json.Nodes;
using System.Text.RegularExpressions;
using Kit;
using Nexo;
using Quenza.Core.Platform;
using Quenza.Core.QLogger;
using Vrelworks.Framework.Core.Services.Base;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.User;
using Vrelworks.Orchado;
using Xunit;

namespace Game.Tests.Menus;

/// <summary>What developers do to the world around the farm.</summary>
public sealed partial class DeveloperPagesTests : IDisposable
{
    private const string Written = "s3cret-of-the-farmer";
    private readonly PlayedGame _game = new();

    public DeveloperPagesTests()
    {
        DeveloperPanel.Initialize();
        _game.Host.PressKeys(Key.Developer);
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void APlayerIsSignedInAndExpiredAndForgotten()
    {
        Tap("Session");
        _game.Host.Tap(SceneObject.Find("Player")!.GetInChildren<TextField>()!.Object);
        _game.Host.Type("123");
        Tap("Sign in");
        See("Player 123 is signed in.");

        Tap("Expire the session");
        See("The session has expired.");
        Tap("Services");
        Click("Impersonate");
        Click("Call");
        See("SessionExpired");

        Tap("Session");
        Tap("Sign out");
        See("No player is signed in.");
    }

    [Fact]
    public void TimeThatIsSkippedPassesOnTheFarmAndAtTheServers()
    {
        var plant = _game.Pool.GetGroup(GameMatcher.Crop).Entities[0];
        plant.crop.data.fruitAmount = 0;
        var (before, servers) = (Clock.UtcNow, _game.World.Now);
        Tap("Network, clock");
        Tap("Skip a day");
        See("The clock of the backend was changed too.");
        Assert.InRange((Clock.UtcNow - before).TotalHours, 24, 24.1);
        Assert.InRange((_game.World.Now - servers).TotalHours, 24, 24.1);
        Assert.True(plant.crop.data.fruitAmount > 0);

        Tap("Reset the clock");
        Assert.InRange((Clock.UtcNow - before).TotalHours, 0, 0.1);
    }

    [Fact]
    public void WhoForgetsEverythingStartsOnANewDeviceInANewWorld()
    {
        var (device, user) = (DeviceId, UserId);
        Tap("Session");
        Tap("Sign in");
        See("is signed in.");
        Tap("Everything");
        Tap("Delete");
        RunUntil(() => _game.Host.HasQuit);
        Assert.Empty(_game.World.Records<object>("sessions").All());

        _game.Restart();
        Assert.NotEqual(device, DeviceId);
        Assert.NotEqual(user, UserId);
        Assert.Equal([], _game.Errors);
    }

    [Fact]
    public void EachKindOfPlayerIsReadToItsEnd()
    {
        Drawing.SetWindow(1280, 800);
        Tap("Policies");
        var kinds = SceneObject.Find("Location")!.GetInChildren<DropDown>()!;
        var text = kinds.Object.GetInChildren<Label>()!;
        for (kinds.SelectedIndex = 0; text.Text.Length > 0; kinds.SelectedIndex++)
        {
            Assert.InRange(text.GetCaretPosition(text.Text.Length) * text.MinFontSize / text.FontSize, 1, text.Rectangle.Size.X);
        }
    }

    [Fact]
    public void WhatCompaniesMayDoIsShownAndAsked()
    {
        Tap("Consents");
        Tap("Check with the mock platform");
        See("No law requires the player's consent");
        Tap("Show the first layer");
        _game.Host.Run(0.5);
        Tap("Refuse all");
        Assert.False(Outside.PlatformServices.ConsentPlatform.IsInitialized);
    }

    [Fact]
    public void AScriptDecidesForPlayersWhomTheLawProtects()
    {
        _game.Restart(prepare: () =>
        {
            foreach (var (experiment, variant) in JsonNode.Parse(Resources.ReadText("Data/playerkinds")!)!["European Union, asked by the consent platform"]!.AsObject())
            {
                _game.World.Records<JsonNode>("experiments").Set(experiment, new JsonObject { ["variants"] = new JsonArray(variant!.DeepClone()) });
            }

            Preferences.SetText("consent_platform", """{"ControllerId":"anna","Decisions":{}}""");
            Preferences.SetInt("cmp_consent_collected", 1);
        });
        DeveloperPanel.Initialize();
        _game.Host.PressKeys(Key.Developer);
        Tap("Consents");
        Tap("Check with the mock platform");
        See("Usercentrics may use the player's data.");
        _game.Host.Tap(Scene.FindAll<Toggle>()[0].Object);
        Tap("Check with the mock platform");
        See("Usercentrics must not use the player's data.");
        Assert.Equal([], _game.Errors);
    }

    /// <summary>While the studio does not hear that the player has his gift, it sends it again.</summary>
    [Fact]
    public void AGiftIsGivenOnceHoweverOftenItComes()
    {
        var gold = _game.Player.softCurrency;
        _game.World.Faults.Add(new Backend.Fault(Backend.FaultKind.Refusing) { Address = "redeem/gift/status" });
        Tap("Gifts");
        Tap("Create a gift");
        See("500 gold from CS_REDEEM");
        Tap("Collect now");
        See("The player has received the gifts.");
        Assert.Equal(gold + 500, _game.Player.softCurrency);

        _game.Restart();
        DeveloperPanel.Initialize();
        _game.Host.PressKeys(Key.Developer);
        Tap("Gifts");
        _game.World.Faults.Clear();
        Tap("Collect now");
        See("The player has received the gifts.");

        // The studio hears of it a moment later.
        RunUntil(() => _game.World.Records<JsonObject>("gifts").All().TrueForAll(static gift => (string?)gift["status"] != "WAITING"));
        Tap("Shop");
        Tap("Gifts");
        See("No gifts are waiting.");
        Assert.Equal(gold + 500, _game.Player.softCurrency);
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void AnOfferThatWasMadeReachesThePlayer(bool isThroughSdk)
    {
        Tap("Offers");
        if (isThroughSdk)
        {
            SceneObject.Find("Use the publisher's SDK")!.Get<Toggle>()!.Click();
        }

        Click("Create the offer");
        See("Players can receive the offer now.");
        Click("Request the variant");
        See("Request 1: offer: spring_sale");
        Click("Request the offer");
        See("Request 2: spring_sale: A farmer's bargain, gold:500 for 199");
        Click("Request all offers");
        See("Request 3: spring_sale: A farmer's bargain, gold:500 for 199");
        Click("Delete the offer");
        See("Players cannot receive the offer any more.");
        Click("Request the offer");
        See("Request 4: no offer");
    }

    [Fact]
    public void WhatTheStudioKnowsAndDecidesIsNoted()
    {
        Tap("Standing");
        Click("Save the segments");
        See("The backend has saved the change.");
        Click("Fetch the segments");
        See("The player's segments: vip, spring_farmers.");
        Click("Save the attributes");
        Click("Apply to the player");
        Click("Apply to the group");
        RunUntil(() => _game.World.Records<JsonObject>("moderation").All().Count == 2
            && _game.World.Records<JsonObject>("attributes").Find(UserId) != null);
        Assert.All(
            _game.World.Records<JsonObject>("moderation").All(), static decision => Assert.Equal("WARNED", (string?)decision["state"]));
        Assert.Equal("7", (string?)_game.World.Records<JsonObject>("attributes").Find(UserId)!["level"]);
    }

    [Fact]
    public void ALinkFromOutsideLeadsToTheWebStoreAndWhatIsBoughtThereToTheFarm()
    {
        var gold = _game.Player.softCurrency;
        Tap("Web store");
        Tap("Open a campaign link");
        Buy("Chest of gold");
        Buy("Pay $9.99");
        Buy("Back to the farm");
        RunUntil(() => _game.Player.softCurrency == gold + 8000);
        Assert.Equal([], _game.Errors);

        void Buy(string button)
        {
            RunUntil(() => SceneObject.Find(button) != null);
            _game.Host.Run(0.5);
            Tap(button);
        }
    }

    [Fact]
    public void WhatIsPaidByCardReachesTheFarmOnce()
    {
        var gold = _game.Player.softCurrency;
        Tap("Cards");
        Tap("Open the store");
        Buy("Chest of gold, $9.99");
        Buy("Pay $9.99");
        See("Chest of gold is paid and in the barn.");
        Tap("Open the store");
        See("The store is open.");
        _game.Host.Run(1);
        Assert.Equal(gold + 8000, _game.Player.softCurrency);

        void Buy(string button)
        {
            RunUntil(() => SceneObject.Find(button) != null);
            _game.Host.Run(0.5);
            Tap(button);
        }
    }

    [Fact]
    public void ADevelopersRemindersOutlastThatTheGameIsPutAway()
    {
        Tap("Reminders");
        Tap("In 10 seconds");
        Tap("In an hour");
        GameLoop.Pause();
        Assert.Equal(2, Outside.PlatformServices.Notifications.Scheduled.Count(static each => each.Text == "This is a test reminder."));
    }

    /// <summary>The servers keep it from run to run, and nobody takes back what his page does not show.</summary>
    [Fact]
    public void WhatAnEarlierRunHasToldTheServersIsShown()
    {
        Outside.PlatformServices.Shop = new Outside.Shop.SimulatedShop();
        Keep("screenings", UserId, """{"Result":"blocked","Blocked":[]}""");
        Keep("card gate", "here", """{"Authorization":"no"}""");
        Tap("Shop");
        See("Blocked");
        Tap("Cards");
        See("Rejected: authorization");

        void Keep(string kind, string id, string record) => _game.World.Records<JsonNode>(kind).Set(id, JsonNode.Parse(record)!);
    }

    [Fact]
    public void ARequestToNoAddressIsListedToo()
    {
        using var request = new WebRequest("GET", "farm without a host");
        request.Send();
        Tap("Traffic");
        See("GET farm without a host");
        Assert.Equal([], _game.Errors);
    }

    [Fact]
    public void EventsAreShownWithWhatTheCollectorAnswered()
    {
        RunUntil(() => _game.World.Records<object>("game-events").All().Count > 0);
        _game.Host.RunFrames(3);
        Tap("Events");
        See("200 ok");
    }

    [Fact]
    public void AnErrorOfTheGameBecomesAReportThatCanBeRead()
    {
        Tap("Crash reports");
        See("Errors are reported.");
        Tap("Throw an exception");
        See("InvalidOperationException: A developer has thrown this exception.");
        _game.Host.Tap(Scene.FindAll<Button>().Single(static button => button.Object.Name.EndsWith(".json", StringComparison.Ordinal)).Object);
        See($"\"UserId\": \"{UserId}\"");
    }

    [Fact]
    public void NothingIsForgottenWhileTheServersAreSilent()
    {
        WebGateway.Handler = new SilentDoor();
        Tap("Session");
        Tap("Everything");
        Tap("Delete");
        _game.Host.Run(11);
        See("The backend has not responded for 10 seconds.");
        Assert.False(_game.Host.HasQuit);
    }

    /// <summary>Whatever a service takes and answers, the most talkative log keeps the secrets to itself.</summary>
    [Fact]
    public void EveryOperationOfEveryServiceCanBeCalledAndTellsNoSecret()
    {
        var door = new ListeningDoor(WebGateway.Handler);
        WebGateway.Handler = door;
        Config.Current = Config.Load(["/enable/trace/.*/console"]).Config;
        Tap("Session");
        Tap("Sign in");
        See("is signed in.");

        var answers = new[] { "Services", "Studio services" }.SelectMany(CallAll).ToList();

        Assert.All(answers, static answer => Assert.StartsWith("After", answer, StringComparison.Ordinal));
        Assert.Contains(Written, door.Secrets);
        Assert.DoesNotContain(_game.Log.Concat(answers), line => door.Secrets.Any(secret => line.Contains(secret, StringComparison.Ordinal)));
        Assert.Contains(_game.Log, static line => line.Contains("/account/create", StringComparison.Ordinal));
    }

    private IEnumerable<string> CallAll(string page)
    {
        Tap(page);
        var services = OpenServices().Count;
        _game.Host.PressKeys(Key.Back);
        return Enumerable.Range(0, services).SelectMany(CallAll);
    }

    private List<string> CallAll(int service)
    {
        OpenServices()[service].Click();
        _game.Host.RunFrames(2);
        var answers = new List<string>();
        foreach (var operation in SceneObject.Find("actions")!.Children.Select(static button => button.Name).ToArray())
        {
            SceneObject.Find("actions")!.Children.Single(button => button.Name == operation).Get<Button>()!.Click();
            foreach (var field in Scene.FindAll<TextField>().Where(static field => field is { IsPassword: true, Text: "" }).ToArray())
            {
                Focus.MoveTo(field);
                _game.Host.Type(Written);
            }

            Click("Call");
            _game.Host.RunFrames();
            RunUntil(TurnQuestionsDown);
            answers.Add(Answer);
            Click("All operations");
        }

        return answers;
    }

    /// <summary>Whether there is an answer. What the player is asked on the way is left unanswered.</summary>
    private bool TurnQuestionsDown()
    {
        if (SceneObject.Find("answer") != null)
        {
            return Answer is not ("" or "...");
        }

        _game.Host.PressKeys(Key.Back);
        return false;
    }

    private static string DeviceId =>
        ServiceLocator.Instance.GetService<IQdkService>().Qdk!.Get<DeviceInfoBase>().DeviceUniqueIdentifier;

    private static string UserId => ServiceLocator.Instance.GetService<IUserService>().GetUserId();

    private static string Answer => SceneObject.Find("answer")!.Get<Label>()!.Text;

    private void Tap(string name) => _game.Host.Tap(SceneObject.Find(name) ?? throw new InvalidOperationException($"There is no '{name}'."));

    /// <summary>For what may have to be scrolled into view first.</summary>
    private static void Click(string name) => SceneObject.Find(name)!.Get<Button>()!.Click();

    private static List<Button> OpenServices()
    {
        SceneObject.Find("Service")!.GetInChildren<DropDown>()!.Open();
        return SceneObject.Find("choices")!.GetAllInChildren<Button>();
    }

    private void See(string text) => _game.See(text);

    private void RunUntil(Func<bool> isReached) => _game.AwaitServers(isReached);

    private sealed class SilentDoor : HttpMessageHandler
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            await Task.Delay(Timeout.InfiniteTimeSpan, cancellationToken);
            return new HttpResponseMessage();
        }
    }

    /// <summary>Hears all that is secret on its way to the servers and back.</summary>
    private sealed partial class ListeningDoor(HttpMessageHandler servers) : DelegatingHandler(servers)
    {
        public ConcurrentBag<string> Secrets { get; } = [];

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            Hear(request.Headers.TryGetValues("Authorization", out var tokens) ? $"\"token\":\"{string.Concat(tokens).Split(' ')[^1]}\"" : "");
            Hear(request.Content == null ? "" : await request.Content.ReadAsStringAsync(cancellationToken));
            var answer = await base.SendAsync(request, cancellationToken);
            Hear(await answer.Content.ReadAsStringAsync(cancellationToken));
            return answer;
        }

        private void Hear(string text)
        {
            foreach (Match secret in SecretMember().Matches(text))
            {
                Secrets.Add(secret.Groups[1].Value);
            }
        }

        [GeneratedRegex("\"[a-z_]*(?:token|secret|password|auth_code|linking_code|session_id|pin)\" *: *\"([^\"]{4,})\"", RegexOptions.IgnoreCase)]
        private static partial Regex SecretMember();
    }
}
