using System.Text.Json.Nodes;
using Backend;
using Nexo;
using Quenza.Authentication;
using Quenza.Qdk.Services.Common;
using Quenza.Qdk.Services.Identity;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Qdk;
using Vrelworks.Framework.Services.User;
using Xunit;
using ServiceUtils = Vrelworks.Framework.Core.Services.Utils.ServiceUtils;

namespace Framework.Tests.Compliance;

/// <summary>Tests the privacy settings in which players request a copy or the deletion of their data.</summary>
public sealed class DataRightsTests : ComplianceTest
{
    private int _deletionCount;
    private int _closedCount;

    private static AccountStoreBase AccountStore => GetService<IQdkService>().Qdk!.Get<AccountStoreBase>();

    [Fact]
    public void ThePlayerReceivesAllTheirData()
    {
        OpenSettings();
        for (var i = 0; i < 100; i++)
        {
            var gameEvent = i == 0 ? """{"e":"i","d":{"idfv":"a red phone"}}""" : """{"e":"c","d":{"ev":"harvest"}}""";
            Backend.Records<JsonNode>("game-events").Set($"{i}", JsonNode.Parse(gameEvent)!, GetService<IUserService>().GetUserId());
        }

        Tap("ACCESS MY DATA");
        WaitFor(() => IsTextVisible("SUBMIT"));
        Host.Run(0.5);
        Host.Type("anna@farm.com");
        Tap("SUBMIT");
        EnterCode("x");
        WaitFor(() => IsTextVisible("Please enter a valid code"));
        EnterCode(GetEmails()[^1].Code!);
        Tap("OK");
        Assert.Contains(GetService<IUserService>().GetUserId(), GetEmails()[^1].Text);
        Assert.Contains("a red phone", GetEmails()[^1].Text);

        WaitFor(() => IsTextVisible("DELETE MY DATA"));
        Assert.Equal(0, _closedCount);
        CloseSettings();
        Assert.Equal(1, _closedCount);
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
    public void TooManyWrongCodesInvalidateTheRightOne()
    {
        OpenSettings();
        Tap("ACCESS MY DATA");
        WaitFor(() => IsTextVisible("SUBMIT"));
        Host.Run(0.5);
        Host.Type("anna@farm.com");
        Tap("SUBMIT");
        for (var i = 0; i < 5; i++)
        {
            EnterCode($"{i}");
            WaitFor(() => IsTextVisible("Please enter a valid code"));
        }

        EnterCode(GetEmails()[^1].Code!);
        WaitFor(() => IsTextVisible("Please enter a valid code"));
        Assert.Single(GetEmails());
    }

    [Fact]
    public void ClosingTheSettingsIsReportedOnceEvenAfterAnError()
    {
        OpenSettings();
        AddFault(FaultKind.Refusing, "/personal-data/delete", 1);
        RequestDeletion();
        Tap("OK");
        Tap("CANCEL");
        WaitFor(() => IsTextVisible("ACCESS MY DATA"));
        CloseSettings();
        Assert.Equal(1, _closedCount);
        Assert.Equal(0, _deletionCount);
        Compliance.ShowPrivacySettingsDialog(() => _closedCount += 10);
        WaitFor(() => IsTextVisible("ACCESS MY DATA"));
        CloseSettings();
        Assert.Equal(11, _closedCount);
    }

    [Fact]
    public void TheSettingsOpenDuringAnotherFetch()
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
        var response = new TaskCompletionSource();
        DelayRequest = path => path == "/v2/personal-data/delete" ? response.Task : Task.CompletedTask;
        AddFault(FaultKind.Refusing, "/personal-data/delete", 1);
        RequestDeletion();
        WaitFor(() => TakeRequestedPaths().Contains("/v2/personal-data/delete"));
        Assert.False(CanSendRequests());

        response.SetResult();
        WaitFor(() => IsTextVisible("Something went wrong"));
        Assert.True(CanSendRequests());

        bool CanSendRequests()
        {
            var request = WebGateway.Client.GetAsync(
                new Uri("https://events.vrelworks.example/hens"), TestContext.Current.CancellationToken);
            WaitFor(() => request.IsCompleted);
            return request.IsCompletedSuccessfully;
        }
    }

    [Fact]
    public void AnInterruptedDeletionIsFinishedAtTheNextStart()
    {
        OpenSettings();
        var player = GetService<IUserService>().GetUserId();
        var farms = Backend.Records<string>("farms");
        farms.Set("11", "a farm", "11");
        StoreAccount(11);
        KillGameDuringDeletion();
        StartCompliance(() => _deletionCount++);
        WaitFor(() => IsTextVisible("We are sorry to see you go"));
        Assert.Equal(1, _deletionCount);
        Assert.Null(Backend.Records<object>("policies").Find(player));
        Assert.Empty(farms.All());
        Assert.All(TakeRequestedPaths(), static path => Assert.Equal("/v2/personal-data/delete", path));
    }

    [Fact]
    public void APlayerWhoseDeletionFailsAgainCanPlay()
    {
        OpenSettings();
        KillGameDuringDeletion();
        AddFault(FaultKind.Refusing, "/personal-data/delete", 1);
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
        AddFault(FaultKind.Lost, "/personal-data/delete", 1);
        RequestDeletion();
        WaitFor(() => IsTextVisible("Something went wrong"));
        var player = GetService<IUserService>().GetUserId();
        Assert.Null(Backend.Records<object>("policies").Find(player));

        RestartGame();
        StartCompliance();
        string[] decisions = ["PolicyAcceptedTime", "Consent", "MayBeSold"];
        WaitFor(() =>
        {
            var storedDecisions = Backend.Records<JsonObject>("policies").Find(player);
            return storedDecisions != null && decisions.All(decision => storedDecisions[decision] != null);
        });
        // The player was not deleted, so the game does not say goodbye.
        Assert.False(IsTextVisible("sorry"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void DeletionRemovesThePlayerFromServersAndDevice(bool hasDiskError)
    {
        OpenSettings(hasDiskError);
        var player = GetService<IUserService>().GetUserId();
        var emailChoices = Backend.Records<string>("letters he wants");
        WaitFor(ServiceUtils.LoadDependency<IQidService, QidService>().GetAsync());

        // The player has switched to another account since the e-mail choices were made.
        Storage.SetString("quenza_qid", "7", flush: true);
        emailChoices.Set("1", "none", "7");
        emailChoices.Set("2", "none", $"{Backend.Records<long>("studio players").Find(player)}");
        RequestDeletion();
        WaitFor(() => IsTextVisible("We are sorry to see you go"));
        Assert.Equal(1, _deletionCount);
        Assert.Null(Backend.Records<object>("policies").Find(player));
        Assert.Empty(emailChoices.All());
        Assert.Equal(hasDiskError, File.Exists(Path.Combine(Host.DataFolder, "erase pending")));

        // The running program may still write data, but only to memory. Empty files may remain.
        Storage.SetString("seed", player, flush: true);
        Assert.True(Preferences.Save());
        var files = Directory.GetFiles(Host.DataFolder, "*", SearchOption.AllDirectories).Where(
            static file => new FileInfo(file).Length > 0);
        Assert.DoesNotContain(files, file => AtomicFile.ReadText(file).Contains(player));
        Host.Run(9);
        Assert.False(Host.HasQuit);
        Host.Run(1.5);
        Assert.True(Host.HasQuit);
    }

    /// <summary>Accounts with a login are kept, because they may belong to other people who play on this device.</summary>
    [Fact]
    public void DeletionIncludesAccountsKnownOnlyToThisDevice()
    {
        OpenSettings();
        var farms = Backend.Records<string>("farms");
        const int accountWithLogin = 12;
        for (var id = 11; id <= 14; id++)
        {
            farms.Set($"{id}", "a farm", $"{id}");
            StoreAccount(id, id == accountWithLogin ? new UserAccount() : null);
        }

        Storage.SetString("quenza_qid", "14", flush: true);
        var requestCount = 0;
        DelayRequest = path =>
        {
            if (path == "/v2/personal-data/delete")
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
        Assert.NotNull(Backend.Records<object>("policies").Find(GetService<IUserService>().GetUserId()));

        Tap("YES");
        Tap("YES");
        WaitFor(() => IsTextVisible("We are sorry to see you go"));
        Assert.Equal(5, requestCount);
        Assert.Equal(1, _deletionCount);
        Assert.Equal(["12"], farms.AllById().Keys);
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

    private Email[] GetEmails() => [.. Backend.Records<Email>("letters").All()];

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

    private void EnterCode(string code)
    {
        WaitFor(() => IsTextVisible("REQUEST NEW CODE"));
        ReplaceText(code);
        Tap("SUBMIT");
    }

    private void ReplaceText(string text)
    {
        Host.Run(0.5);
        Host.PressKeys(Key.SelectAll);
        Host.Type(text);
    }

    /// <summary>
    /// Accepts the terms, refuses consent to advertising, forbids the sale of data and waits until the backend has stored these decisions.
    /// </summary>
    private void MakeAllDecisions()
    {
        SetExperiment("cmp_ad_consent", "CMPInit", new { cmp_enable = "false", cmp_reprompt = "false", cmp_last_updated_ts = "0" });
        SetExperiment("all_games_ua_compliance", "CMP_CCPA_NOT_SET", new { isCcpaUser = "true" });
        StartCompliance();
        AcceptTermsDialog();
        Tap("Decline");
        WaitFor(() => Storage.GetBool("us_consent_status_synced", false) && Storage.GetBool("terms_of_services_status_synced", false));

        Compliance.ShowPrivacySettingsDialog();
        Tap("DO NOT SELL");
        Tap("Do not sell");
        CloseSettings();
        WaitFor(() => Storage.GetBool("ccpa_status_synced", false));
    }

    private void RequestDeletion()
    {
        Tap("DELETE MY DATA");
        Tap("YES");
        Tap("YES");
    }

    /// <summary>Restarts the game while the backend is deleting the player's data, as if the program had been killed.</summary>
    private void KillGameDuringDeletion()
    {
        var pendingResponse = new TaskCompletionSource();
        DelayRequest = path => path == "/v2/personal-data/delete" ? pendingResponse.Task : Task.CompletedTask;
        RequestDeletion();
        WaitFor(() => TakeRequestedPaths().Contains("/v2/personal-data/delete"));
        DelayRequest = static _ => Task.CompletedTask;
        RestartGame();
    }

    private void CloseSettings()
    {
        Host.Run(0.5);
        Host.PressKeys(Key.Escape);
        Host.Run(0.2);
    }

    private sealed record Email(string Text, string? Code);
}
