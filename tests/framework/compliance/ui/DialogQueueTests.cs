using Nexo;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Compliance.UI;
using Xunit;

namespace Framework.Tests.Compliance.UI;

public sealed class DialogQueueTests : DialogTest
{
    [Fact]
    public void UrgentDialogsAreShownFirst()
    {
        Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: false, result => RecordedEvents.Add($"terms {result.ResultType}"));
        Dialogs.EnqueueGDPRDialog(ConsentStatus.NoResponse, result => RecordedEvents.Add($"consent {result.Consent}"), allowDeny: true);
        Dialogs.EnqueueVPPADialog(result => RecordedEvents.Add($"videos {result.ResultType}"));
        Assert.IsType<TOSDialog>(Dialogs.Current);
        Assert.Equal(["VPPADialog", "GDPRDialog"], Dialogs.GetQueuedDialogNames());
        Assert.True(Dialogs.HasPendingDialog);

        Tap("ACCEPT");
        Tap("ACCEPT");
        Tap("Decline");
        Assert.Equal(
            ["opened TOSDialog", "terms Success", "opened VPPADialog", "videos Success", "opened GDPRDialog", "consent Deny"], RecordedEvents);
        Assert.Null(Dialogs.Current);
        Assert.False(Dialogs.HasPendingDialog);
        Assert.Empty(GetVisibleLabels());
    }

    [Fact]
    public void ResultsArriveAfterTheDialogHasClosed()
    {
        Dialogs.EnqueueErrorDialog(ErrorType.Default);
        Dialogs.EnqueueDeletePersonalDataDialog(
            _ =>
            {
                RecordedEvents.Add($"open: {Dialogs.Current}");
                Dialogs.EnqueueDeletePersonalDataConfirmationDialog(onResult: null, onDismiss: null);
            },
            onDismiss: null);
        Tap("OK");
        Tap("YES");
        Assert.Equal(["open: ", "opened DeletePersonalDataConfirmationDialog", "closed DeletePersonalDataDialog"], RecordedEvents[^3..]);
    }

    [Fact]
    public void TheLoadingDialogAppearsOnlyIfLoadingTakesLong()
    {
        Dialogs.EnqueueLoading();
        Host.Run(0.2);
        Assert.False(Dialogs.HasPendingDialog);
        Assert.DoesNotContain(SceneObject.Find("Compliance")!.GetAllInChildren<Image>(), static image => image.Object.Name == "sheet");
        Host.Run(0.2);
        Assert.Contains(SceneObject.Find("Compliance")!.GetAllInChildren<Image>(), static image => image.Object.Name == "sheet");

        Dialogs.EnqueueErrorDialog(ErrorType.Default);
        Assert.IsType<ErrorDialog>(Dialogs.Current);
        Dialogs.EnqueueLoading();
        Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: false, onResult: null);
        Assert.Equal(["TOSDialog"], Dialogs.GetQueuedDialogNames());
    }

    [Fact]
    public void ADialogThatCannotBeShownDoesNotBlockTheQueue()
    {
        Dialogs.Enqueue(new BrokenDialog { OnResult = result => RecordedEvents.Add($"broken {result.ResultType}") });
        Dialogs.EnqueuePolicyChangeDialog(
            new TestNotice(static _ => throw new InvalidOperationException("No texts.")), null, null, () => RecordedEvents.Add("notice over"));
        Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: false, _ => throw new InvalidOperationException("The caller has gone."));
        Dialogs.EnqueueVPPADialog(null);
        Assert.IsType<TOSDialog>(Dialogs.Current);

        Tap("ACCEPT");
        Assert.IsType<VPPADialog>(Dialogs.Current);
        Assert.Contains("broken Error", RecordedEvents);
        Assert.Contains("notice over", RecordedEvents);
    }

    [Fact]
    public void OfflineErrorsKeepTheEnteredText()
    {
        Platform.IsOnline = false;
        Dialogs.EnqueueShowPersonalDataDialog(false, result => RecordedEvents.Add($"address {result.Email}"), onDismiss: null);
        Host.RunFrames(3);
        Host.Type("anna@farm.com");
        for (var i = 0; i < 3; i++)
        {
            Tap("SUBMIT");
            Assert.IsType<ErrorDialog>(Dialogs.Current);
            Assert.Empty(Dialogs.GetQueuedDialogNames());
            Tap("OK");
            Assert.IsType<ShowPersonalDataDialog>(Dialogs.Current);
        }

        Platform.IsOnline = true;
        Tap("SUBMIT");
        Assert.Single(RecordedEvents, "address anna@farm.com");
    }

    [Fact]
    public void TheQueueWaitsAfterADeletionIsConfirmed()
    {
        Dialogs.EnqueueDeletePersonalDataConfirmationDialog(
            result => RecordedEvents.Add($"delete {result.ResultType}"), () => RecordedEvents.Add("keep"));
        Dialogs.EnqueueErrorDialog(ErrorType.Default);
        Tap("YES");
        Assert.Equal("delete Success", RecordedEvents[^2]);
        Assert.Null(Dialogs.Current);
        Dialogs.EnqueueLoading();
        Assert.IsType<LoadingDialog>(Dialogs.Current);

        Dialogs.Dismiss();
        Assert.IsType<ErrorDialog>(Dialogs.Current);
        Dialogs.HoldQueue();
        Dialogs.EnqueueVPPADialog(null);
        Dialogs.Dismiss();
        Host.RunFrames(3);
        Assert.Null(Dialogs.Current);
        Dialogs.ClearQueue();
        Assert.Empty(Dialogs.GetQueuedDialogNames());
    }

    [Fact]
    public void OnlyTheFirstResultOfADialogCounts()
    {
        Dialogs.EnqueueErrorDialog(ErrorType.Default, () => RecordedEvents.Add("read"));
        Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: false, onResult: null);
        Dialogs.Dismiss();
        Dialogs.Dismiss();
        Host.RunFrames(3);
        Assert.Single(RecordedEvents, "read");
        Assert.IsType<TOSDialog>(Dialogs.Current);
    }

    [Fact]
    public void ACallbackCanTakeATurnInTheQueue()
    {
        Action? end = null;
        Dialogs.EnqueueCallback(done => end = done, 2.5f);
        Dialogs.EnqueueVPPADialog(null);
        Host.Run(1);
        Assert.StartsWith("Callback_", ((DialogBaseAbstract)Dialogs.Current!).Name);
        end!();
        end();
        Host.Run(2.4);
        Assert.Null(Dialogs.Current);
        Host.Run(0.2);
        Assert.IsType<VPPADialog>(Dialogs.Current);
    }

    [Fact]
    public void AMissingDialogRootIsReportedAtOnce()
    {
        Dialogs.Destroy();
        Platform.HasDialogRoot = false;
        Assert.Throws<InvalidOperationException>(Dialogs.Initialize);
        Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: false, result => RecordedEvents.Add($"terms {result.ResultType}"));
        Host.RunFrames(2);
        Assert.Equal(["terms Error"], RecordedEvents);

        Platform.HasDialogRoot = true;
        Dialogs.Initialize();
        Dialogs.EnqueueTOSDialog(isLegalAmendedSinceClientAccepts: false, onResult: null);
        Assert.IsType<TOSDialog>(Dialogs.Current);
    }

    private sealed class BrokenDialog : TestDialog<Result>
    {
        protected override UiBuilder Build() => throw new InvalidOperationException("The carpenter is ill.");
    }
}
