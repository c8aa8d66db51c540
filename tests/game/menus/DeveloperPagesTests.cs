/*
 * Drives the developer console with simulated touches and keys, then checks the farm, the texts on
 * the pages and the records of the simulated backend. The constructor starts a game and opens the
 * console for each test, so a test that restarts the game and needs the console must initialize
 * and open it again. Tap goes through the screen position of an object, while Click triggers its
 * button directly. Answers arrive over several frames, so the tests wait for a text or a condition
 * before they assert. Some tests replace shared state such as SharedHttp.Handler or add faults to
 * the backend, and they do so before the step that depends on it.
 */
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

/// <summary>Tests the pages of the developer console that control the backend and the platform services.</summary>
public sealed partial class DeveloperPagesTests : IDisposable
{
    /// <summary>
    /// SecretCollector only recognizes values of at least four characters without a quotation mark,
    /// so this text must keep to that.
    /// </summary>
    private const string TypedSecret = "s3cret-of-the-farmer";
    /// <summary>
    /// xUnit creates an instance of the class for each test, so no test sees the farm or backend
    /// records of another one through this field.
    /// </summary>
    private readonly HeadlessGame _game = new();

    public DeveloperPagesTests()
    {
        DeveloperPanel.Initialize();
        _game.Host.PressKeys(Key.DeveloperConsole);
    }

    public void Dispose() => _game.Dispose();

    [Fact]
    public void DevelopersCanSignInExpireTheSessionAndSignOut()
    {
        Tap("Session");
        // The tap gives the field the focus, which decides where the typed digits go.
        _game.Host.Tap(SceneObject.Find("Player")!.GetInChildren<TextField>()!.Object);
        _game.Host.Type("123");
        Tap("Sign in");
        WaitForText("Player 123 is signed in.");

        Tap("Expire the session");
        WaitForText("The session has expired.");

        // The backend rejects requests with the expired session.
        Tap("Services");
        Click("Impersonate");
        Click("Call");
        WaitForText("SessionExpired");

        Tap("Session");
        Tap("Sign out");
        WaitForText("No player is signed in.");
    }

    [Fact]
    public void SkippedTimePassesOnTheFarmAndInTheBackend()
    {
        var plant = _game.Pool.GetGroup(GameMatcher.Crop).Entities[0];
        // With no fruit at the start, whatever is found after the skip must have grown in the
        // skipped time.
        plant.crop.data.fruitAmount = 0;
        var initialTime = Clock.UtcNow;
        var initialBackendTime = _game.Backend.Now;
        Tap("Network, clock");
        Tap("Skip a day");
        // The backend has a clock of its own, so its time may only be compared once the page
        // confirms that change.
        WaitForText("The clock of the backend was changed too.");
        // The upper limit leaves 0.1 hours, or six minutes, for the time that passes while the
        // test itself runs.
        Assert.InRange((Clock.UtcNow - initialTime).TotalHours, 24, 24.1);
        Assert.InRange((_game.Backend.Now - initialBackendTime).TotalHours, 24, 24.1);
        Assert.True(plant.crop.data.fruitAmount > 0);

        Tap("Reset the clock");
        Assert.InRange((Clock.UtcNow - initialTime).TotalHours, 0, 0.1);
    }

    [Fact]
    public void TheConsoleOpensOnlyOnceIfADeveloperReopensItDuringASignIn()
    {
        Tap("Account");
        Tap("Create an account at the identity service");
        // The delay keeps the sign-in unfinished while the developer key is pressed below.
        _game.Backend.Faults.Add(new Backend.Fault(Backend.FaultKind.Slow) { Address = "quenza.example/qis" });
        Tap("As a new player");
        _game.Host.PressKeys(Key.DeveloperConsole);
        WaitForText("As a new player: ");
        // This press closes the console. A second copy opened during the sign-in would remain and
        // still be found.
        _game.Host.PressKeys(Key.DeveloperConsole);
        Assert.Null(SceneObject.Find("developer panel"));
    }

    [Fact]
    public void DeletingEverythingCreatesANewDeviceAndBackend()
    {
        // Both properties ask the running game on each access, so the values must be kept before
        // the restart.
        var initialDeviceId = DeviceId;
        var initialUserId = UserId;
        Tap("Session");
        // Without a sign-in, an empty list of sessions at the end would prove little.
        Tap("Sign in");
        WaitForText("is signed in.");
        Tap("Everything");
        Tap("Delete");
        // The game quits at the end of the deletion, so the records are checked only after that.
        WaitForBackend(() => _game.Host.HasQuit);
        Assert.Empty(_game.Backend.Records<object>("sessions").All());

        _game.Restart();
        Assert.NotEqual(initialDeviceId, DeviceId);
        Assert.NotEqual(initialUserId, UserId);
        Assert.Equal([], _game.Errors);
    }

    /// <summary>Tested in a wide window, where texts cannot shrink as much as in others.</summary>
    [Fact]
    public void AllTextsOfTheConsoleFit()
    {
        Rendering.SetWindow(1280, 800);
        var console = SceneObject.Find("developer panel")!;
        // The entries of all pages are siblings, so the parent of one known entry leads to the
        // others.
        var menu = SceneObject.Find("Farm")!.Parent!;
        var truncatedTexts = new List<string>();
        // The names are copied first, so that changes to the menu during the loop cannot disturb
        // the enumeration. Each entry is found again by its name.
        foreach (var page in menu.Children.Select(static menuItem => menuItem.Name).ToArray())
        {
            Click(page);
            _game.Host.RunFrames(2);

            // Labels that cannot shrink grow with their text instead, so they always fit.
            var labels = console.GetAllInChildren<Label>().Where(static label => label.AdaptsFontSize);
            // The labels are measured before the choices, because FindTruncatedChoices changes the
            // selection of each list and with it the text of a label.
            truncatedTexts.AddRange(labels.Where(static label => !label.FitsAtSmallestSize()).Select(label => $"{page}: {label.Text}"));
            var choices = console.GetAllInChildren<DropDown>().SelectMany(FindTruncatedChoices);
            // AddRange runs the lazy query here, while the lists of this page still exist.
            truncatedTexts.AddRange(choices.Select(choice => $"{page}: {choice}"));
        }

        // Comparing with an empty list makes a failure show the page and text of each label that
        // does not fit.
        Assert.Equal([], truncatedTexts);
    }

    [Fact]
    public void ConsentsCanBeCheckedAndRequested()
    {
        Tap("Consents");
        Tap("Check with the mock platform");
        WaitForText("No law requires the player's consent");
        Tap("Show first layer");
        _game.Host.Run(0.5);
        Tap("Refuse all");

        // The buttons use only the mock platform.
        Assert.False(Outside.PlatformServices.ConsentPlatform.IsInitialized);
    }

    [Fact]
    public void TheConsentPlatformDecidesForPlayersInTheEuropeanUnion()
    {
        // The experiments and preferences are set during the restart, so that the game already
        // finds them when it starts.
        _game.Restart(configure: () =>
        {
            SimulateEuropeanPlayer();

            // The player has already used the consent platform, so it does not ask them again.
            Preferences.SetText("consent_platform", """{"ControllerId":"anna","Decisions":{}}""");
            Preferences.SetInt("cmp_consent_collected", 1);
        });
        DeveloperPanel.Initialize();
        _game.Host.PressKeys(Key.DeveloperConsole);
        Tap("Consents");
        Tap("Check with the mock platform");
        WaitForText("Usercentrics may use the player's data.");

        // The first check reported that the data may be used, so this tap withdraws the
        // permission. The second check is needed to show the new decision.
        Tap("The mock platform allows it");
        Tap("Check with the mock platform");
        WaitForText("Usercentrics must not use the player's data.");
        Assert.Equal([], _game.Errors);
    }

    [Fact]
    public void TheLoadingDialogClosesEvenIfItHadToWaitForAnotherDialog()
    {
        Tap("Policies");
        Click("No connection");
        _game.Host.PressKeys(Key.DeveloperConsole);
        Click("Loading");
        // The loading dialog spends these four seconds waiting behind the first one. They must not
        // use up its own time: one second after the first dialog closes it must be visible, and
        // after five seconds it must be gone.
        _game.Host.Run(4);

        // The first dialog stays open until the player closes it.
        _game.Host.PressKeys(Key.Escape);
        _game.Host.Run(1);
        Assert.NotNull(SceneObject.Find("loading"));
        _game.Host.Run(4);
        Assert.Null(SceneObject.Find("loading"));
    }

    /// <summary>The studio sends a gift again until the game has confirmed it.</summary>
    [Fact]
    public void AGiftIsGrantedOnceEvenIfItIsSentAgain()
    {
        // The balance is compared with this value twice, after the first delivery and after the
        // repeated one. Both times it must be exactly 500 higher.
        var goldBefore = _game.Player.softCurrency;

        // The game cannot confirm the gift.
        _game.Backend.Faults.Add(new Backend.Fault(Backend.FaultKind.Refusing) { Address = "redeem/gift/status" });
        Tap("Gifts");
        Tap("Create a gift");
        WaitForText("500 gold from CS_REDEEM");
        Tap("Collect now");
        WaitForText("The player has received the gifts.");
        Assert.Equal(goldBefore + 500, _game.Player.softCurrency);

        _game.Restart();
        DeveloperPanel.Initialize();
        _game.Host.PressKeys(Key.DeveloperConsole);
        Tap("Gifts");
        // The fault outlasts the restart, so the gift is still unconfirmed when it is collected
        // again. From here on, the confirmation can get through.
        _game.Backend.Faults.Clear();
        Tap("Collect now");
        WaitForText("The player has received the gifts.");

        // The confirmation reaches the studio a moment later.
        WaitForBackend(
            () => _game.Backend.Records<JsonObject>("gifts").All().TrueForAll(static gift => (string?)gift["status"] != "WAITING"));
        // Leaving the page and coming back makes it show the list as it is after the confirmation.
        Tap("Shop");
        Tap("Gifts");
        WaitForText("No gifts are waiting.");
        // A gift granted twice would give 1000 more instead of 500.
        Assert.Equal(goldBefore + 500, _game.Player.softCurrency);
    }

    /// <summary>
    /// Both ways of requesting an offer, with and without the SDK, must lead to the same texts.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void ACreatedOfferReachesThePlayer(bool isThroughSdk)
    {
        Tap("Offers");
        if (isThroughSdk)
        {
            SceneObject.Find("Use the publisher's SDK")!.Get<Toggle>()!.Click();
        }

        Click("Create the offer");
        WaitForText("Players can receive the offer now.");
        Click("Request the variant");
        // The number counts the requests on the page. Requests 2 and 3 return the same offer, so
        // only the number shows that the wait has seen the new response and not the previous one.
        WaitForText("Request 1: offer: spring_sale");
        Click("Request the offer");
        WaitForText("Request 2: spring_sale: A farmer's bargain, gold:500 for 199");
        Click("Request all offers");
        WaitForText("Request 3: spring_sale: A farmer's bargain, gold:500 for 199");
        Click("Delete the offer");
        WaitForText("Players cannot receive the offer any more.");
        Click("Request the offer");
        WaitForText("Request 4: no offer");
    }

    [Fact]
    public void ModerationSegmentsAndAttributesAreStored()
    {
        // The expected values are those that the page suggests.
        Tap("Standing");
        Click("Save the segments");
        WaitForText("The backend has saved the change.");
        Click("Fetch the segments");
        WaitForText("The player's segments: vip, spring_farmers.");
        Click("Save the attributes");
        Click("Apply to the player");
        Click("Apply to the group");
        // The three clicks above do not wait for each other, so this waits for all their results:
        // one moderation record each for the player and the group, and the player's attributes.
        WaitForBackend(() => _game.Backend.Records<JsonObject>("moderation").All().Count == 2
            && _game.Backend.Records<JsonObject>("attributes").Find(UserId) != null);
        Assert.All(
            _game.Backend.Records<JsonObject>("moderation").All(), static decision => Assert.Equal("WARNED", (string?)decision["state"]));
        // The cast only accepts a JSON string, so the level must be stored as text and not as a
        // number.
        Assert.Equal("7", (string?)_game.Backend.Records<JsonObject>("attributes").Find(UserId)!["level"]);
    }

    [Fact]
    public void SegmentsCanBeDeletedAndInvalidAttributesAreReported()
    {
        Tap("Standing");
        Click("Save the segments");
        WaitForText("The backend has saved the change.");
        ReplaceText("Segments", "");
        Click("Save the segments");
        // The message of the first save may still be on the page, so waiting for the same text
        // could end before the second save has finished.
        _game.WaitForPendingRequests();
        Click("Fetch the segments");
        WaitForText("The player's segments: none.");

        // A name without a value is invalid input. The page must explain that, and the game must
        // not record it as an error.
        ReplaceText("Attributes", "level");
        Click("Save the attributes");
        WaitForText("'level' has no value.");
        Assert.Equal([], _game.Errors);
    }

    [Fact]
    public void ACampaignLinkOpensTheWebStoreAndItsPurchasesReachTheFarm()
    {
        // The amount that the store delivers for this chest, which the test must match exactly.
        const int GoldInChest = 8000;
        var goldBefore = _game.Player.softCurrency;
        Tap("Web store");
        Tap("Open a campaign link");
        WaitAndTap("Chest of gold");
        WaitAndTap("Pay $9.99");
        WaitAndTap("Back to the farm");
        // The purchase reaches the farm through the backend some time after the payment, so the
        // balance is polled.
        WaitForBackend(() => _game.Player.softCurrency == goldBefore + GoldInChest);
        Assert.Equal([], _game.Errors);
    }

    [Fact]
    public void ACardPaymentReachesTheFarmOnce()
    {
        const int GoldInChest = 8000;
        var goldBefore = _game.Player.softCurrency;
        Tap("Cards");
        Tap("Open the store");
        WaitAndTap("Chest of gold, $9.99");
        WaitAndTap("Pay $9.99");
        WaitForText("Chest of gold is paid and delivered.");

        // Opening the store again would report an unconfirmed purchase again.
        Tap("Open the store");
        WaitForText("The store is open.");
        // A repeated delivery gets a second to arrive. It would raise the balance by 16000 instead
        // of 8000.
        _game.Host.Run(1);
        Assert.Equal(goldBefore + GoldInChest, _game.Player.softCurrency);
    }

    [Fact]
    public void TestRemindersRemainWhenTheGameIsPaused()
    {
        Tap("Reminders");
        Tap("In 10 seconds");
        Tap("In an hour");
        GameLoop.Pause();
        // The query is lazy and is evaluated by the count below, so it sees the reminders that are
        // left after the pause.
        var scheduledTexts = Outside.PlatformServices.Notifications.Scheduled.Select(static notification => notification.Text);
        // Other reminders may be scheduled too, so only those with the text of the test are
        // counted.
        Assert.Equal(2, scheduledTexts.Count(static text => text == "This is a test reminder."));
    }

    /// <summary>The backend stores these settings between runs, and developers can only undo settings that the page shows.</summary>
    [Fact]
    public void SettingsFromAnEarlierRunAreShown()
    {
        Outside.PlatformServices.Shop = new Outside.Shop.SimulatedShop();
        // The records are written straight into the backend before their pages are opened, as if
        // an earlier run had left them there.
        StoreRecord("screenings", UserId, """{"Result":"blocked","Blocked":[]}""");
        StoreRecord("card gate", "here", """{"Authorization":"no"}""");
        StoreRecord(
            "experiments",
            "all_games_qdk_analytics_auto_collected_events",
            """{"variants":[{"name":"developer","variables":{"disable_visit":"true"}}]}""");
        Tap("Shop");
        WaitForText("Blocked");
        Tap("Cards");
        WaitForText("Rejected: authorization");
        Tap("Tracking");
        WaitForBackend(() => SceneObject.Find("Disable visits")!.GetInChildren<Toggle>()!.IsOn);

        // Parse returns null only for the JSON literal null, which no caller passes.
        void StoreRecord(string kind, string id, string record) => _game.Backend.Records<JsonNode>(kind).Set(id, JsonNode.Parse(record)!);
    }

    [Fact]
    public void ChangingThePurchaseCheckKeepsOtherFaults()
    {
        Outside.PlatformServices.Shop = new Outside.Shop.SimulatedShop();
        // This fault has nothing to do with purchases and must survive both changes of the
        // setting.
        _game.Backend.Faults.Add(new Backend.Fault(Backend.FaultKind.Slow) { Address = "/track" });
        Tap("Shop");
        SelectPurchaseCheck("No response");
        // The fault of the purchase check joins the one above, which makes two.
        WaitForBackend(() => _game.Backend.Faults.All.Count == 2);
        SelectPurchaseCheck("Allowed");
        // The wait also ends if both faults were removed by mistake. The assertion below then
        // fails at once instead of the wait running out.
        WaitForBackend(() => _game.Backend.Faults.All.Count < 2);
        Assert.Equal("/track", Assert.Single(_game.Backend.Faults.All).Address);

        void SelectPurchaseCheck(string outcome)
        {
            SceneObject.Find("Purchase check")!.GetInChildren<DropDown>()!.Open();
            // Single fails if the choice is missing or if two choices have the same name.
            SceneObject.Find("choices")!.GetAllInChildren<Button>().Single(button => button.Object.Name == outcome).Click();
        }
    }

    [Fact]
    public void ARequestWithoutAHostIsListed()
    {
        // The address is no absolute URL, so the page has to list a request that has no host to
        // show.
        using var request = new WebRequest("GET", "farm without a host");
        request.Send();
        Tap("Traffic");
        WaitForText("GET farm without a host");
        Assert.Equal([], _game.Errors);
    }

    [Fact]
    public void EventsAreListedWithTheResponseOfTheCollector()
    {
        WaitForBackend(() => _game.Backend.Records<object>("game-events").All().Count > 0);
        // The backend records the events before the game has handled the response, which needs a
        // few more frames.
        _game.Host.RunFrames(3);
        Tap("Events");
        WaitForText("200 ok");
    }

    [Fact]
    public void AnErrorOfTheGameCreatesAReadableCrashReport()
    {
        Tap("Crash reports");
        WaitForText("Errors are reported.");
        Tap("Throw an exception");
        WaitForText("InvalidOperationException: A developer has thrown this exception.");
        // Each report is a button named after its file. Single also ensures that one exception
        // creates only one report.
        var report = Scene.FindAll<Button>().Single(static button => button.Object.Name.EndsWith(".json", StringComparison.Ordinal));
        _game.Host.Tap(report.Object);
        WaitForText($"\"UserId\": \"{UserId}\"");
    }

    [Fact]
    public void NothingIsDeletedWhileTheBackendDoesNotRespond()
    {
        // The handler must be in place before the deletion starts, so that its request never gets
        // a response.
        SharedHttp.Handler = new UnresponsiveHandler();
        Tap("Session");
        Tap("Everything");
        Tap("Delete");
        // One second more than the ten after which the page gives up.
        _game.Host.Run(11);
        WaitForText("The backend has not responded for 10 seconds.");
        // A completed deletion ends the game, so a game that still runs has not gone through with
        // it.
        Assert.False(_game.Host.HasQuit);
    }

    /// <summary>Even the most detailed log must not contain secrets from requests and responses.</summary>
    [Fact]
    public void EveryOperationCanBeCalledWithoutLoggingSecrets()
    {
        const string LogEverything = "/enable/trace/.*/console";
        // The collector wraps the current handler, so requests still reach the backend. It is
        // installed before the sign-in to catch the tokens of the session as well.
        var secretCollector = new SecretCollector(SharedHttp.Handler);
        SharedHttp.Handler = secretCollector;
        Config.Current = Config.Load([LogEverything]).Config;
        Tap("Session");
        Tap("Sign in");
        WaitForText("is signed in.");

        // ToList runs the calls once. Without it, each assertion below would enumerate the lazy
        // query and call all operations again.
        var responses = new[] { "Services", "Studio services" }.SelectMany(CallAllOperations).ToList();

        // Each response begins with the time that it took.
        Assert.All(responses, static response => Assert.StartsWith("After", response, StringComparison.Ordinal));
        // Proves that the typed password was sent and collected. With an empty collection, the
        // next assertion would pass without checking anything.
        Assert.Contains(TypedSecret, secretCollector.Secrets);
        Assert.DoesNotContain(_game.Log.Concat(responses), ContainsSecret);
        // Proves in the same way that requests are logged at all.
        Assert.Contains(_game.Log, static line => line.Contains("/account/create", StringComparison.Ordinal));

        bool ContainsSecret(string line) => secretCollector.Secrets.Any(secret => line.Contains(secret, StringComparison.Ordinal));
    }

    /// <summary>
    /// Calls the operations of all services on a page. The result is lazy, but SelectMany in the
    /// caller finishes one page before it opens the next.
    /// </summary>
    private IEnumerable<string> CallAllOperations(string page)
    {
        Tap(page);
        var services = OpenServiceList().Count;
        // The list was opened only to count the services and must be closed before the first one
        // is chosen.
        _game.Host.PressKeys(Key.Escape);
        return Enumerable.Range(0, services).SelectMany(CallAllOperations);
    }

    /// <summary>
    /// Takes an index instead of a button, because the list is opened anew for each service and
    /// returns its buttons again.
    /// </summary>
    private List<string> CallAllOperations(int serviceIndex)
    {
        OpenServiceList()[serviceIndex].Click();
        _game.Host.RunFrames(2);
        var responses = new List<string>();
        // The names are copied because calling an operation leaves this list. Each pass finds its
        // button again by name.
        foreach (var operation in SceneObject.Find("actions")!.Children.Select(static button => button.Name).ToArray())
        {
            SceneObject.Find("actions")!.Children.Single(button => button.Name == operation).Get<Button>()!.Click();
            // Only empty password fields are filled, so suggested values stay as they are.
            foreach (var field in Scene.FindAll<TextField>().Where(static field => field is { IsPassword: true, Text: "" }).ToArray())
            {
                Focus.MoveTo(field);
                _game.Host.Type(TypedSecret);
            }

            Click("Call");
            // Gives the page a frame to start the call, so that the wait does not mistake an older
            // text for the response.
            _game.Host.RunFrames();
            WaitForBackend(HasResponseAfterClosingDialogs);
            responses.Add(ResponseText);
            // Returns to the list of operations, where the next pass looks for its button.
            Click("All operations");
        }

        return responses;
    }

    /// <summary>Returns whether the page shows the response to the last call. Closes a dialog if it covers the page.</summary>
    private bool HasResponseAfterClosingDialogs()
    {
        if (SceneObject.Find("answer") != null)
        {
            // An empty text and the three dots both count as no response yet.
            return ResponseText is not ("" or "...");
        }

        // The label is missing, so something covers the page. The next poll checks again after the
        // key has taken effect.
        _game.Host.PressKeys(Key.Escape);
        return false;
    }

    /// <summary>Puts the player into the experiments of players in the European Union, who decide in the consent platform.</summary>
    private void SimulateEuropeanPlayer()
    {
        var playerKinds = JsonNode.Parse(Resources.ReadText("Data/playerkinds")!)!;
        foreach (var (experiment, variant) in playerKinds["European Union, asked by the consent platform"]!.AsObject())
        {
            // With a single variant there is no other that the player could be given. The clone is
            // needed because a JSON node can have only one parent, and this one belongs to the
            // parsed file.
            var onlyVariant = new JsonObject { ["variants"] = new JsonArray(variant!.DeepClone()) };
            _game.Backend.Records<JsonNode>("experiments").Set(experiment, onlyVariant);
        }
    }

    /// <summary>
    /// Asks the service of the running game on each access, so the value after a restart is that of
    /// the new device.
    /// </summary>
    private static string DeviceId =>
        ServiceLocator.Instance.GetService<IQdkService>().Qdk!.Get<DeviceInfoBase>().DeviceUniqueIdentifier;

    private static string UserId => ServiceLocator.Instance.GetService<IUserService>().GetUserId();

    /// <summary>
    /// Fails if the label does not exist, so HasResponseAfterClosingDialogs looks for it first.
    /// </summary>
    private static string ResponseText => SceneObject.Find("answer")!.Get<Label>()!.Text;

    /// <summary>
    /// Selects one choice after the other and measures the label that shows it. With three choices,
    /// the indexes 0 to 2 are checked and index 3 leaves the label empty, which ends the loop. The
    /// list is left without a valid selection, so callers must not rely on it afterwards.
    /// </summary>
    private static IEnumerable<string> FindTruncatedChoices(DropDown dropDown)
    {
        var label = dropDown.Object.GetInChildren<Label>()!;

        // The label is empty after the last choice.
        for (dropDown.SelectedIndex = 0; label.Text.Length > 0; dropDown.SelectedIndex++)
        {
            if (!label.FitsAtSmallestSize())
            {
                yield return label.Text;
            }
        }
    }

    /// <summary>
    /// Does not wait for the object: it must exist already, or the exception names what is missing.
    /// </summary>
    private void Tap(string name) =>
        _game.Host.Tap(SceneObject.Find(name) ?? throw new InvalidOperationException($"There is no '{name}'."));

    private void ReplaceText(string setting, string text)
    {
        var field = SceneObject.Find(setting)!.GetInChildren<TextField>()!;
        Focus.MoveTo(field);
        // Deletes one character per key press, as a player would. If the new text is empty, the
        // field simply stays empty.
        while (field.Text.Length > 0)
        {
            _game.Host.PressKeys(Key.Backspace);
        }

        _game.Host.Type(text);
    }

    /// <summary>Waits for a button of a web page, and taps it after the page's opening animation.</summary>
    private void WaitAndTap(string button)
    {
        WaitForBackend(() => SceneObject.Find(button) != null);
        _game.Host.Run(0.5);
        Tap(button);
    }

    /// <summary>Clicks a button that may be outside the visible part of a scrolling page.</summary>
    private static void Click(string name) => SceneObject.Find(name)!.Get<Button>()!.Click();

    /// <summary>
    /// Leaves the list open. The caller has to click one of the returned buttons or close the list
    /// with Escape.
    /// </summary>
    private static List<Button> OpenServiceList()
    {
        SceneObject.Find("Service")!.GetInChildren<DropDown>()!.Open();
        return SceneObject.Find("choices")!.GetAllInChildren<Button>();
    }

    private void WaitForText(string text) => _game.WaitForText(text);

    private void WaitForBackend(Func<bool> condition) => _game.WaitForBackend(condition);

    private sealed class UnresponsiveHandler : HttpMessageHandler
    {
        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            // The delay ends only by cancellation, which throws, so the response below is never
            // returned.
            await Task.Delay(Timeout.InfiniteTimeSpan, cancellationToken);
            return new HttpResponseMessage();
        }
    }

    /// <summary>Collects all secrets in requests to the backend and in its responses.</summary>
    private sealed partial class SecretCollector(HttpMessageHandler servers) : DelegatingHandler(servers)
    {
        /// <summary>
        /// Requests can run at the same time, so the collection must allow additions from several
        /// threads. Duplicates do no harm, as it is only searched.
        /// </summary>
        public ConcurrentBag<string> Secrets { get; } = [];

        protected override async Task<HttpResponseMessage> SendAsync(HttpRequestMessage request, CancellationToken cancellationToken)
        {
            if (request.Headers.TryGetValues("Authorization", out var values))
            {
                // The header consists of the authentication scheme and the token.
                var token = string.Concat(values).Split(' ')[^1];
                // For a header such as "Bearer abcd", the last part is "abcd". A header without a
                // space is added as a whole.
                Secrets.Add(token);
            }

            // Reading the content buffers it, so it can still be sent afterwards. The same holds
            // for the response, which the game reads after the collector.
            CollectSecrets(request.Content == null ? "" : await request.Content.ReadAsStringAsync(cancellationToken));
            var response = await base.SendAsync(request, cancellationToken);
            CollectSecrets(await response.Content.ReadAsStringAsync(cancellationToken));
            return response;
        }

        private void CollectSecrets(string text)
        {
            foreach (Match secret in SecretMember().Matches(text))
            {
                // The group holds the value without its quotation marks, as it could appear in a
                // log line.
                Secrets.Add(secret.Groups[1].Value);
            }
        }

        /// <summary>
        /// The member name must end with one of the words: "access_token": "abcd" yields abcd,
        /// while "token_type" does not match. Values under four characters are ignored, since they
        /// could occur in a log by chance.
        /// </summary>
        [GeneratedRegex("\"[a-z_]*(?:token|secret|password|auth_code|linking_code|session_id|pin)\" *: *\"([^\"]{4,})\"", RegexOptions.IgnoreCase)]
        private static partial Regex SecretMember();
    }
}
