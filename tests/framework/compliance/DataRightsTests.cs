using System.Diagnostics;
using System.Text.Json.Nodes;
using Backend;
using Nexo;
using Quenza.Authentication;
using Quenza.Authentication.Impl;
using Quenza.Core;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.User;
using Xunit;
using AuthenticationFlowBase = Quenza.Authentication.V2.AuthenticationFlowBase;
using PreferencesBase = Quenza.Core.Util.PreferencesBase;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Compliance;

/// <summary>Tests the privacy settings in which players request a copy or the deletion of their data.</summary>
public sealed class DataRightsTests : ComplianceTest
{
    private const string DeletionPath = "/v2/personal-data/delete";
    private const string EmailAddress = "anna@farm.com";
    private const string GoodbyeText = "We are sorry to see you go";
    private const string TermsSynchronizedKey = "terms_of_services_status_synced";

    /// <summary>How often the game was told to delete its data from the device.</summary>
    private int _deletionCount;

    /// <summary>How often the game was notified that the player has closed the settings.</summary>
    private int _closedCount;

    private static AccountStoreBase AccountStore => GetService<IQdkService>().Qdk!.Get<AccountStoreBase>();

    /// <summary>The player's ID at the studio.</summary>
    private static string UserId => GetService<IUserService>().GetUserId();

    [Fact]
    public void ThePlayerReceivesAllTheirData()
    {
        OpenSettings();
        StoreGameEvents();

        RequestData(EmailAddress);
        EnterCode("x");
        WaitFor(() => IsTextVisible("Please enter a valid code"));
        EnterCode(GetEmails()[^1].Code!);
        Tap("OK");
        var dataEmail = GetEmails()[^1];
        Assert.Contains(UserId, dataEmail.Text, StringComparison.Ordinal);
        Assert.Contains("a red phone", dataEmail.Text, StringComparison.Ordinal);

        // The settings stay open.
        WaitFor(() => IsTextVisible("DELETE MY DATA"));
        Assert.Equal(0, _closedCount);
        CloseSettings();
        Assert.Equal(1, _closedCount);

        // Stores the installation with the name of the device, and then many other events.
        void StoreGameEvents()
        {
            var gameEvents = Backend.Records<JsonNode>("game-events");
            gameEvents.Set("0", JsonNode.Parse("""{"e":"i","d":{"idfv":"a red phone"}}""")!, UserId);
            for (var i = 1; i < 100; i++)
            {
                gameEvents.Set($"{i}", JsonNode.Parse("""{"e":"c","d":{"ev":"harvest"}}""")!, UserId);
            }
        }
    }

    [Fact]
    public void ACodeWithoutAnEmailAddressIsRefused()
    {
        OpenSettings();
        Tap("ACCESS MY DATA");
        Tap("ENTER CODE");
        WaitFor(() => IsTextVisible("Please enter a valid e-mail"));
    }

    /// <summary>The player may close the dialog while waiting for the e-mail, and later spell the address differently.</summary>
    [Fact]
    public void TheEmailAddressMayBeSpelledDifferentlyWithTheCode()
    {
        OpenSettings();
        Tap("ACCESS MY DATA");
        ReplaceText("rosa+farm@mail.berlin");
        Tap("SUBMIT");
        WaitFor(() => IsTextVisible("REQUEST NEW CODE"));
        CloseSettings();
        Tap("ACCESS MY DATA");
        ReplaceText("Rosa+Farm@mail.berlin ");
        Tap("ENTER CODE");
        EnterCode($"{GetEmails()[^1].Code} ");
        Tap("OK");
        Assert.Contains("rosa+farm@mail.berlin", GetEmails()[^1].Text);
    }

    [Fact]
    public void TheCodeCanBeEnteredAgainAfterALostResponse()
    {
        OpenSettings();
        RequestData(EmailAddress);
        WaitFor(() => IsTextVisible("REQUEST NEW CODE"));
        var code = GetEmails()[^1].Code!;
        AddFault(FaultKind.Lost, "/personal-data/verify-email", times: 1);
        EnterCode(code);
        Tap("OK");

        Tap("ACCESS MY DATA");
        ReplaceText(EmailAddress);
        Tap("ENTER CODE");
        EnterCode(code);
        WaitFor(() => IsTextVisible("Thank you!"));
    }

    [Fact]
    public void TooManyWrongCodesInvalidateTheRightOne()
    {
        OpenSettings();
        RequestData(EmailAddress);
        for (var i = 0; i < 5; i++)
        {
            EnterCode($"{i}");
            WaitFor(() => IsTextVisible("Please enter a valid code"));
        }

        EnterCode(GetEmails()[^1].Code!);
        WaitFor(() => IsTextVisible("Please enter a valid code"));

        // The e-mail with the data was not sent.
        Assert.Single(GetEmails());
    }

    [Fact]
    public void ClosingTheSettingsIsReportedOnceEvenAfterAnError()
    {
        OpenSettings();
        AddFault(FaultKind.Refusing, DeletionPath, times: 1);
        RequestDeletion();
        Tap("OK");
        Tap("CANCEL");
        WaitFor(() => IsTextVisible("ACCESS MY DATA"));
        CloseSettings();
        Assert.Equal(1, _closedCount);
        Assert.Equal(0, _deletionCount);

        // The next caller is notified instead of the first one.
        var nextClosedCount = 0;
        Compliance.ShowPrivacySettingsDialog(() => nextClosedCount++);
        WaitFor(() => IsTextVisible("ACCESS MY DATA"));
        CloseSettings();
        Assert.Equal(1, nextClosedCount);
        Assert.Equal(1, _closedCount);
    }

    [Fact]
    public void AFailedDeletionIsLoggedOnce()
    {
        OpenSettings();
        var console = new ConsoleLog();
        AddFault(FaultKind.Refusing, DeletionPath, times: 1);
        RequestDeletion();
        WaitFor(() => IsTextVisible("Something went wrong"));
        Assert.Single(console.Lines, static line => line.Contains($"{DefaultFaultStatus}", StringComparison.Ordinal));
    }

    [Fact]
    public void TheSettingsOpenWhileExperimentsAreBeingFetched()
    {
        StartCompliance();
        AcceptTermsDialog();
        WaitFor(() => Compliance.IsAllResolved);
        GetService<IPallixPrefetchService>().Fetch();
        Compliance.ShowPrivacySettingsDialog();
        WaitFor(() => IsTextVisible("ACCESS MY DATA"));
    }

    [Fact]
    public void NoDataIsSentWhileThePlayerIsBeingDeleted()
    {
        OpenSettings();
        var heldRequests = HoldRequests(DeletionPath);
        AddFault(FaultKind.Refusing, DeletionPath, times: 1);
        RequestDeletion();
        WaitFor(() => heldRequests.IsAnySent);
        Assert.False(CanSendRequests());

        heldRequests.Release();
        WaitFor(() => IsTextVisible("Something went wrong"));
        Assert.True(CanSendRequests());

        bool CanSendRequests()
        {
            var request = SharedHttp.Client.GetAsync(
                new Uri("https://events.vrelworks.example/hens"), TestContext.Current.CancellationToken);
            WaitFor(() => request.IsCompleted);
            return request.IsCompletedSuccessfully;
        }
    }

    /// <summary>The player has forbidden the sale of their data right before they delete it.</summary>
    [Fact]
    public void TheDeletionWaitsForARequestWithAChoice()
    {
        AllowOptOutOfDataSale();
        OpenSettings();
        var heldRequests = HoldRequests("/v2/ccpa/deny");
        TapDataSaleSwitch();
        CloseSettings();
        RequestDeletion();

        // A deletion that does not have to wait takes much less time.
        var stopwatch = Stopwatch.StartNew();
        WaitFor(() => stopwatch.Elapsed.TotalSeconds > 0.3);
        Assert.False(IsTextVisible(GoodbyeText));

        heldRequests.Release();
        WaitFor(() => IsTextVisible(GoodbyeText));
        Assert.Null(FindDecisions(UserId));
    }

    /// <summary>The backend must receive the acceptance of the terms before the deletion.</summary>
    /// <param name="pendingRequest">The path of the request that is pending when the program is killed.</param>
    [Theory]
    [InlineData("/v2/accept")]
    [InlineData(DeletionPath)]
    public void AnInterruptedDeletionIsFinishedAtTheNextStart(string pendingRequest)
    {
        OpenSettings();
        WaitFor(() => Storage.GetBool(TermsSynchronizedKey, false));
        Storage.SetBool(TermsSynchronizedKey, false, flush: true);
        var userId = UserId;
        var farms = Backend.Records<string>("farms");
        const int accountId = 11;
        farms.Set($"{accountId}", "a farm", owner: $"{accountId}");
        StoreAccount(accountId);
        KillGameDuringDeletion(pendingRequest);
        StartCompliance(() => _deletionCount++);
        WaitFor(() => IsTextVisible(GoodbyeText));
        Assert.Equal(1, _deletionCount);
        Assert.Null(FindDecisions(userId));
        Assert.Empty(farms.All());
        Assert.All(TakeRequestedPaths(), static path => Assert.Equal(DeletionPath, path));
    }

    [Fact]
    public void APlayerWhoseDeletionFailsAgainCanPlay()
    {
        OpenSettings();
        KillGameDuringDeletion();
        AddFault(FaultKind.Refusing, DeletionPath, times: 1);
        StartCompliance(() => _deletionCount++);
        Tap("OK");
        WaitFor(() => Compliance.IsAllResolved);
        Assert.Equal(0, _deletionCount);
    }

    /// <summary>
    /// The backend may have deleted the player's data even though its response was lost, so the game must send the decisions again.
    /// </summary>
    [Fact]
    public void DecisionsAreSentAgainAfterALostDeletionResponse()
    {
        MakeAllDecisions();
        AddFault(FaultKind.Lost, DeletionPath, times: 1);
        RequestDeletion();
        WaitFor(() => IsTextVisible("Something went wrong"));
        Assert.Null(FindDecisions(UserId));

        RestartGame();
        StartCompliance();
        WaitFor(AreAllDecisionsStored);

        // The player was not deleted, so the game does not say goodbye.
        Assert.False(IsTextVisible(GoodbyeText));

        bool AreAllDecisionsStored()
        {
            string[] decisions = ["PolicyAcceptedTime", "Consent", "MayBeSold"];
            var storedDecisions = FindDecisions(UserId);
            return storedDecisions != null && decisions.All(decision => storedDecisions[decision] != null);
        }
    }

    /// <summary>After a disk error, the deletion is repeated at the next start.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void DeletionRemovesThePlayerFromServersAndDevice(bool hasDiskError)
    {
        OpenSettings(hasDiskError);
        var userId = UserId;
        var emailChoices = Backend.Records<string>("newsletters");
        WaitFor(ServiceUtils.LoadDependency<IQidService, QidService>().GetAsync());

        // The player has switched to another account since the e-mail choices were made.
        Storage.SetString("quenza_qid", "7", flush: true);
        emailChoices.Set("1", "none", owner: "7");
        emailChoices.Set("2", "none", owner: $"{Backend.Records<long>("studio players").Find(userId)}");
        RequestDeletion();
        WaitFor(() => IsTextVisible(GoodbyeText));
        Assert.Equal(1, _deletionCount);
        Assert.Null(FindDecisions(userId));
        Assert.Empty(emailChoices.All());
        var isRepeatedAtNextStart = File.Exists(Path.Combine(Host.DataFolder, "erase pending"));
        Assert.Equal(hasDiskError, isRepeatedAtNextStart);

        // The running program may still write data, but only to memory. Empty files may remain.
        Storage.SetString("seed", userId, flush: true);
        Assert.True(Preferences.Save());
        var files = Directory.GetFiles(Host.DataFolder, "*", SearchOption.AllDirectories);
        var nonEmptyFiles = files.Where(static file => new FileInfo(file).Length > 0);
        Assert.DoesNotContain(nonEmptyFiles, file => AtomicFile.ReadText(file).Contains(userId, StringComparison.Ordinal));
    }

    [Fact]
    public void TheGameQuitsTenSecondsAfterTheDeletion()
    {
        OpenSettings();
        RequestDeletion();
        WaitFor(() => IsTextVisible(GoodbyeText));
        Host.Run(9);
        Assert.False(Host.HasQuit);
        Host.Run(1.5);
        Assert.True(Host.HasQuit);
    }

    /// <summary>
    /// The device knows the accounts 11 to 14. Account 12 is kept because it has a login, so it may belong to another person who plays on
    /// this device.
    /// </summary>
    [Fact]
    public void DeletionIncludesAccountsKnownOnlyToThisDevice()
    {
        OpenSettings();
        var farms = Backend.Records<string>("farms");
        for (var id = 11; id <= 14; id++)
        {
            farms.Set($"{id}", "a farm", owner: $"{id}");
            StoreAccount(id, id == 12 ? new UserAccount() : null);
        }

        // The player currently uses the last account.
        Storage.SetString("quenza_qid", "14", flush: true);
        var requestCount = 0;
        DelayRequest = path =>
        {
            if (path == DeletionPath)
            {
                requestCount++;
                if (requestCount == 2)
                {
                    throw new HttpRequestException("The line is dead.");
                }
            }

            return Task.CompletedTask;
        };
        RequestDeletion();

        // The second request has failed, so only the first account is deleted.
        Tap("OK");
        Assert.Equal(2, requestCount);
        Assert.Equal(0, _deletionCount);
        Assert.Equal(4, AccountStore.GetAccounts()!.Count);
        Assert.Equal(["12", "13", "14"], farms.AllById().Keys);
        Assert.NotNull(FindDecisions(UserId));

        // The player tries again, which deletes the other two accounts and the player's own data.
        Tap("YES");
        Tap("YES");
        WaitFor(() => IsTextVisible(GoodbyeText));
        Assert.Equal(5, requestCount);
        Assert.Equal(1, _deletionCount);
        Assert.Equal(["12"], farms.AllById().Keys);
    }

    [Fact]
    public void DeletionIncludesAnonymousAccountsThatThePlayerHasSignedOutOf()
    {
        Storage.SetBool("qidentity_user", true, flush: true);
        OpenSettings();
        var signInFlow = GetService<IQdkService>().Qdk!.Get<AuthenticationFlowBase>();
        WaitFor(() => signInFlow.Account != null);
        var firstPlayerId = $"{signInFlow.Account!.GameAccount!.PlayerId}";
        Assert.True(WaitFor(signInFlow.Logout(allDevices: false)).IsSuccessful);
        Assert.True(WaitFor(signInFlow.CreateAnonymousAccount()).IsSuccessful);

        var accounts = Backend.Records<JsonNode>("game accounts");
        Assert.NotNull(accounts.Find(firstPlayerId));
        RequestDeletion();
        WaitFor(() => IsTextVisible(GoodbyeText));
        Assert.Null(accounts.Find(firstPlayerId));
    }

    [Fact]
    public void PlayersCanDeleteTheirDataEvenIfStoredAccountsAreUnreadable()
    {
        OpenSettings();
        var qdk = GetService<IQdkService>().Qdk!;
        var accountsKey = $"{AccountStorePreferences.DefaultPreferencesKey}_{qdk.Get<QdkSettings>().AppId}";
        qdk.Get<PreferencesBase>().SetString(accountsKey, """[{"an invalid escape sequence: \q":1}]""");
        Assert.Throws<ArgumentException>(AccountStore.GetAccounts);
        RequestDeletion();
        WaitFor(() => IsTextVisible(GoodbyeText));
    }

    [Fact]
    public void ConfirmingTheGoodbyeQuitsAtOnce()
    {
        OpenSettings();
        RequestDeletion();
        Tap("OK");
        Assert.Contains("gdpr_funnel delete_my_data ok", TrackedEvents);
        Assert.True(Host.HasQuit);
    }

    /// <summary>Stores an account on this device, in addition to the player's current one.</summary>
    /// <param name="userAccount">A login that others may use too, or null if only this device knows the account.</param>
    private static void StoreAccount(int id, UserAccount? userAccount = null) => AccountStore.Save(new AccountDetails
    {
        InstallCredentials = new InstallCredentials(id, "a secret"),
        GameAccount = new GameAccount { PlayerId = new Pid(id) },
        UserAccount = userAccount,
    });

    /// <summary>Returns the player's decisions about privacy, or null if the backend has deleted them.</summary>
    private JsonObject? FindDecisions(string userId) => Backend.Records<JsonObject>("policies").Find(userId);

    private Email[] GetEmails() => [.. Backend.Records<Email>("letters").All()];

    /// <param name="hasDiskError">Whether the game fails to delete its data from the device.</param>
    private void OpenSettings(bool hasDiskError = false)
    {
        StartCompliance(() =>
        {
            _deletionCount++;
            if (hasDiskError)
            {
                throw new IOException("The disk is asleep.");
            }
        });
        AcceptTermsDialog();
        WaitFor(() => Compliance.IsAllResolved);
        Compliance.ShowPrivacySettingsDialog(() => _closedCount++);
        WaitFor(() => IsTextVisible("ACCESS MY DATA"));
    }

    /// <summary>Requests the player's data by e-mail. The player must confirm this with a code from a separate e-mail.</summary>
    private void RequestData(string emailAddress)
    {
        Tap("ACCESS MY DATA");
        WaitFor(() => IsTextVisible("SUBMIT"));
        Host.Run(DialogAnimationSeconds);
        Host.Type(emailAddress);
        Tap("SUBMIT");
    }

    private void EnterCode(string code)
    {
        WaitFor(() => IsTextVisible("REQUEST NEW CODE"));
        ReplaceText(code);
        Tap("SUBMIT");
    }

    private void ReplaceText(string text)
    {
        Host.Run(DialogAnimationSeconds);
        Host.PressKeys(Key.SelectAll);
        Host.Type(text);
    }

    /// <summary>
    /// Accepts the terms, refuses consent to advertising, forbids the sale of data and waits until the backend has stored these decisions.
    /// </summary>
    private void MakeAllDecisions()
    {
        RequireConsent(usesConsentPlatform: false);
        AllowOptOutOfDataSale();
        StartCompliance();
        AcceptTermsDialog();
        Tap("Decline");
        WaitFor(() => Storage.GetBool("us_consent_status_synced", false) && Storage.GetBool(TermsSynchronizedKey, false));

        Compliance.ShowPrivacySettingsDialog();
        TapDataSaleSwitch();
        CloseSettings();
        WaitFor(() => Storage.GetBool("ccpa_status_synced", false));
    }

    private void RequestDeletion()
    {
        Tap("DELETE MY DATA");
        Tap("YES");
        Tap("YES");
    }

    /// <summary>Restarts the game while one of the requests for the deletion is pending, as if the program had been killed.</summary>
    private void KillGameDuringDeletion(string pendingRequest = DeletionPath)
    {
        var heldRequests = HoldRequests(pendingRequest);
        RequestDeletion();
        WaitFor(() => heldRequests.IsAnySent);
        DelayRequest = static _ => Task.CompletedTask;
        RestartGame();
        TakeRequestedPaths();
    }

    private void CloseSettings()
    {
        Host.Run(DialogAnimationSeconds);
        Host.PressKeys(Key.Escape);
        Host.Run(DialogAnimationSeconds);
    }

    private sealed record Email(string Text, string? Code);
}
