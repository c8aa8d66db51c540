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

/// <summary>What the player can do from the privacy settings.</summary>
public sealed class DataRightsTests : ComplianceTest
{
    private int _erased;
    private int _left;

    private static AccountStoreBase Accounts => Service<IQdkService>().Qdk!.Get<AccountStoreBase>();

    [Fact]
    public void ThePlayerGetsAllThatIsKnownOfHim()
    {
        Open();
        for (var i = 0; i < 100; i++)
        {
            var played = i == 0 ? """{"e":"i","d":{"idfv":"a red phone"}}""" : """{"e":"c","d":{"ev":"harvest"}}""";
            World.Records<JsonNode>("game-events").Set($"{i}", JsonNode.Parse(played)!, Service<IUserService>().GetUserId());
        }

        Tap("ACCESS MY DATA");
        Await(() => Sees("SUBMIT"));
        Host.Run(0.5);
        Host.Type("anna@farm.com");
        Tap("SUBMIT");
        EnterCode("x");
        Await(() => Sees("Please enter a valid code"));
        EnterCode(Letters()[^1].Code!);
        Tap("OK");
        Assert.Contains(Service<IUserService>().GetUserId(), Letters()[^1].Text);
        Assert.Contains("a red phone", Letters()[^1].Text);

        Await(() => Sees("DELETE MY DATA"));
        Assert.Equal(0, _left);
        Leave();
        Assert.Equal(1, _left);
    }

    [Fact]
    public void WhoEntersACodeIsToldThatHisAddressIsMissing()
    {
        Open();
        Tap("ACCESS MY DATA");
        Tap("ENTER CODE");
        Await(() => Sees("Please enter a valid e-mail"));
    }

    /// <summary>A letter takes its time.</summary>
    [Fact]
    public void WhoComesBackWithHisCodeMayWriteHisAddressInAnotherWay()
    {
        Open();
        Tap("ACCESS MY DATA");
        Write("rosa+farm@mail.berlin");
        Tap("SUBMIT");
        Await(() => Sees("REQUEST NEW CODE"));
        Leave();
        Tap("ACCESS MY DATA");
        Write("Rosa+Farm@mail.berlin ");
        Tap("ENTER CODE");
        EnterCode($"{Letters()[^1].Code} ");
        Tap("OK");
        Assert.Contains("rosa+farm@mail.berlin", Letters()[^1].Text);
    }

    [Fact]
    public void WhoGuessesACodeGetsNobodysData()
    {
        Open();
        Tap("ACCESS MY DATA");
        Await(() => Sees("SUBMIT"));
        Host.Run(0.5);
        Host.Type("anna@farm.com");
        Tap("SUBMIT");
        for (var i = 0; i < 5; i++)
        {
            EnterCode($"{i}");
            Await(() => Sees("Please enter a valid code"));
        }

        EnterCode(Letters()[^1].Code!);
        Await(() => Sees("Please enter a valid code"));
        Assert.Single(Letters());
    }

    [Fact]
    public void EachVisitIsLeftOnceAlsoAfterAnError()
    {
        Open();
        Fail(FaultKind.Refusing, "/personal-data/delete", 1);
        Delete();
        Tap("OK");
        Tap("CANCEL");
        Await(() => Sees("ACCESS MY DATA"));
        Leave();
        Assert.Equal((1, 0), (_left, _erased));
        Compliance.ShowPrivacySettingsDialog(() => _left += 10);
        Await(() => Sees("ACCESS MY DATA"));
        Leave();
        Assert.Equal(11, _left);
    }

    [Fact]
    public void TheMenuOpensAlsoWhileSomebodyElseAsksForTheSettings()
    {
        Begin();
        Tap("ACCEPT");
        Await(() => Compliance.IsAllResolved);
        Service<IPallixPrefetchService>().Fetch();
        Compliance.ShowPrivacySettingsDialog();
        Await(() => Sees("ACCESS MY DATA"));
    }

    [Fact]
    public void WhileServersForgetThePlayerTheyAreToldNothingMoreOfHim()
    {
        Open();
        var answer = new TaskCompletionSource();
        Delay = path => path == "/v2/personal-data/delete" ? answer.Task : Task.CompletedTask;
        Fail(FaultKind.Refusing, "/personal-data/delete", 1);
        Delete();
        Await(() => Paths.Contains("/v2/personal-data/delete"));
        Assert.False(IsHeard());

        answer.SetResult();
        Await(() => Sees("Something went wrong"));
        Assert.True(IsHeard());

        bool IsHeard()
        {
            var request = WebGateway.Client.GetAsync(new Uri("https://events.vrelworks.example/hens"), TestContext.Current.CancellationToken);
            Await(() => request.IsCompleted);
            return request.IsCompletedSuccessfully;
        }
    }

    [Fact]
    public void AKilledProgramEndsTheDeletionAtItsNextStart()
    {
        Open();
        var player = Service<IUserService>().GetUserId();
        var farms = World.Records<string>("farms");
        farms.Set("11", "a farm", "11");
        KeepAccount(11);
        DieDuringDeletion();
        Begin(() => _erased++);
        Await(() => Sees("We are sorry to see you go"));
        Assert.Equal(1, _erased);
        Assert.Null(World.Records<object>("policies").Find(player));
        Assert.Empty(farms.All());
        Assert.All(Paths, static path => Assert.Equal("/v2/personal-data/delete", path));
    }

    [Fact]
    public void WhomTheNextStartCannotForgetEitherComesToHisFarm()
    {
        Open();
        DieDuringDeletion();
        Fail(FaultKind.Refusing, "/personal-data/delete", 1);
        Begin(() => _erased++);
        Tap("OK");
        Await(() => Compliance.IsAllResolved);
        Assert.Equal(0, _erased);
    }

    /// <summary>The servers may have forgotten the player although their answer was lost.</summary>
    [Fact]
    public void WhoStaysAfterALostAnswerIsKnownToTheServersAgain()
    {
        Set("cmp_ad_consent", "CMPInit", new { cmp_enable = "false", cmp_reprompt = "false", cmp_last_updated_ts = "0" });
        Set("all_games_ua_compliance", "CMP_CCPA_NOT_SET", new { isCcpaUser = "true" });
        Begin();
        Tap("ACCEPT");
        Tap("Decline");
        Await(() => Store.GetBool("us_consent_status_synced", false) && Store.GetBool("terms_of_services_status_synced", false));
        Compliance.ShowPrivacySettingsDialog();
        Tap("DO NOT SELL");
        Tap("Do not sell");
        Leave();
        Await(() => Store.GetBool("ccpa_status_synced", false));
        Fail(FaultKind.Lost, "/personal-data/delete", 1);
        Delete();
        Await(() => Sees("Something went wrong"));
        var player = Service<IUserService>().GetUserId();
        Assert.Null(World.Records<object>("policies").Find(player));

        Restart();
        Begin();
        string[] decisions = ["PolicyAcceptedTime", "Consent", "MayBeSold"];
        Await(() => World.Records<JsonObject>("policies").Find(player) is { } known && decisions.All(decision => known[decision] != null));
        Assert.False(Sees("sorry"));
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void WhoLeavesIsForgottenByTheServersAndByThisDevice(bool isDiskStubborn)
    {
        Open(isDiskStubborn);
        var player = Service<IUserService>().GetUserId();
        var letters = World.Records<string>("letters he wants");
        Await(ServiceUtils.LoadDependency<IQidService, QidService>().GetAsync());

        // He has taken another account since.
        Store.SetString("quenza_qid", "7", true);
        letters.Set("1", "none", "7");
        letters.Set("2", "none", $"{World.Records<long>("studio players").Find(player)}");
        Delete();
        Await(() => Sees("We are sorry to see you go"));
        Assert.Equal(1, _erased);
        Assert.Null(World.Records<object>("policies").Find(player));
        Assert.Empty(letters.All());
        Assert.Equal(isDiskStubborn, File.Exists(Path.Combine(Host.DataFolder, "erase pending")));

        // What the running program still writes stays in memory. An empty file may belong to it alone.
        Store.SetString("seed", player, true);
        Assert.True(Preferences.Save());
        var files = Directory.GetFiles(Host.DataFolder, "*", SearchOption.AllDirectories).Where(static file => new FileInfo(file).Length > 0);
        Assert.DoesNotContain(files, file => AtomicFile.ReadText(file).Contains(player));
        Host.Run(9);
        Assert.False(Host.HasQuit);
        Host.Run(1.5);
        Assert.True(Host.HasQuit);
    }

    /// <summary>Accounts with a login elsewhere may be those of others who play on this device.</summary>
    [Fact]
    public void WhoLeavesTakesEachAccountAlongThatOnlyThisDeviceKnows()
    {
        Open();
        var farms = World.Records<string>("farms");
        for (var id = 11; id <= 14; id++)
        {
            farms.Set($"{id}", "a farm", $"{id}");
            KeepAccount(id, id == 12 ? new UserAccount() : null);
        }

        Store.SetString("quenza_qid", "14", true);
        var asked = 0;
        Delay = path => path == "/v2/personal-data/delete" && ++asked == 2 ? throw new HttpRequestException("The line is dead.") : Task.CompletedTask;
        Delete();
        Tap("OK");
        Assert.Equal((2, 0, 4), (asked, _erased, Accounts.GetAccounts()!.Count));
        Assert.Equal(["12", "13", "14"], farms.AllById().Keys);
        Assert.NotNull(World.Records<object>("policies").Find(Service<IUserService>().GetUserId()));

        Tap("YES");
        Tap("YES");
        Await(() => Sees("We are sorry to see you go"));
        Assert.Equal((5, 1), (asked, _erased));
        Assert.Equal(["12"], farms.AllById().Keys);
    }

    [Fact]
    public void WhoAnswersTheGoodbyeNeedNotWait()
    {
        Open();
        Delete();
        Tap("OK");
        Assert.Contains("gdpr_funnel delete_my_data ok", Events);
        Assert.True(Host.HasQuit);
    }

    /// <summary>Another account than the player has now, which this device has kept.</summary>
    /// <param name="login">Lets others have it too.</param>
    private static void KeepAccount(int id, UserAccount? login = null) => Accounts.Save(new AccountDetails
    {
        InstallCredentials = new InstallCredentials(id, "a secret"),
        GameAccount = new GameAccount { PlayerId = new Pid(id) },
        UserAccount = login,
    });

    private Letter[] Letters() => [.. World.Records<Letter>("letters").All()];

    private void Open(bool isDiskStubborn = false)
    {
        Begin(() =>
        {
            _erased++;
            if (isDiskStubborn)
            {
                throw new IOException("The disk is asleep.");
            }
        });
        Tap("ACCEPT");
        Await(() => Compliance.IsAllResolved);
        Compliance.ShowPrivacySettingsDialog(() => _left++);
        Await(() => Sees("ACCESS MY DATA"));
    }

    private void EnterCode(string code)
    {
        Await(() => Sees("REQUEST NEW CODE"));
        Write(code);
        Tap("SUBMIT");
    }

    private void Write(string text)
    {
        Host.Run(0.5);
        Host.PressKeys(Key.SelectAll);
        Host.Type(text);
    }

    private void Delete()
    {
        Tap("DELETE MY DATA");
        Tap("YES");
        Tap("YES");
    }

    /// <summary>The program is killed while the servers are asked to forget the player.</summary>
    private void DieDuringDeletion()
    {
        var never = new TaskCompletionSource();
        Delay = path => path == "/v2/personal-data/delete" ? never.Task : Task.CompletedTask;
        Delete();
        Await(() => Paths.Contains("/v2/personal-data/delete"));
        Delay = static _ => Task.CompletedTask;
        Restart();
    }

    private void Leave()
    {
        Host.Run(0.5);
        Host.PressKeys(Key.Back);
        Host.Run(0.2);
    }

    private sealed record Letter(string Text, string? Code);
}
