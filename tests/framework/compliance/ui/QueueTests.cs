/*
 * Checks in what order compliance dialogs open, wait and answer, by enqueuing them, tapping their
 * buttons and letting the host run. Callbacks add their answers to Told, which also receives
 * entries for opened dialogs, so one list shows how answers and openings interleave.
 * Dialogs.Current is the dialog whose turn it is, and GetQueuedDialogNames lists those still
 * waiting behind it. Conditions such as Phone.IsOnline and Phone.HasRoot are switched before the
 * call whose reaction is tested.
 */
using Nexo;
using Vrelworks.Framework.Services.Compliance;
using Vrelworks.Framework.Services.Compliance.UI;
using Xunit;

namespace Framework.Tests.Compliance.UI;

public sealed class QueueTests : DialogTest
{
    [Fact]
    public void DialogsTakeTurnsAndUrgentOnesGoAhead()
    {
        Dialogs.EnqueueTOSDialog(false, result => Told.Add($"terms {result.ResultType}"));
        Dialogs.EnqueueGDPRDialog(ConsentStatus.NoResponse, result => Told.Add($"consent {result.Consent}"), allowDeny: true);
        // The videos dialog is enqueued last but overtakes the waiting consent dialog. It does not
        // interrupt the terms, which are already open.
        Dialogs.EnqueueVPPADialog(result => Told.Add($"videos {result.ResultType}"));
        Assert.IsType<TOSDialog>(Dialogs.Current);
        Assert.Equal(["VPPADialog", "GDPRDialog"], Dialogs.GetQueuedDialogNames());
        Assert.True(Dialogs.HasPendingDialog);

        Tap("ACCEPT");
        Tap("ACCEPT");
        Tap("Decline");
        // Each answer stands before the opening of the next dialog, so a callback runs before its
        // successor takes the screen.
        Assert.Equal(
            ["opened TOSDialog", "terms Success", "opened VPPADialog", "videos Success", "opened GDPRDialog", "consent Deny"], Told);
        Assert.Equal((null, false), (Dialogs.Current, Dialogs.HasPendingDialog));
        Assert.Empty(Seen());
    }

    [Fact]
    public void AnAnswerArrivesWhenItsDialogHasClosedAndTheCallerMayAskOnAtOnce()
    {
        Dialogs.EnqueueErrorDialog(ErrorType.Default);
        Dialogs.EnqueueDeletePersonalDataDialog(
            _ =>
            {
                // Nothing follows "open: " in the expected entry because Current is already null
                // when the answer arrives. That lets the callback enqueue the next dialog at once.
                Told.Add($"open: {Dialogs.Current}");
                Dialogs.EnqueueDeletePersonalDataConfirmationDialog(null, null);
            },
            null);
        Tap("OK");
        Tap("YES");
        Assert.Equal(["open: ", "opened DeletePersonalDataConfirmationDialog", "closed DeletePersonalDataDialog"], Told[^3..]);
    }

    [Fact]
    public void WaitingGivesWayToTheNextDialogAndIsSeenOnlyWhenItLasts()
    {
        Dialogs.EnqueueLoading();
        Host.Run(0.2);
        // A loading dialog does not count as pending. Its sheet is still missing after 0.2 seconds
        // and present after 0.4, so short waits do not flash on the screen.
        Assert.False(Dialogs.HasPendingDialog);
        Assert.DoesNotContain(SceneObject.Find("Compliance")!.GetAllInChildren<Image>(), static image => image.Object.Name == "sheet");
        Host.Run(0.2);
        Assert.Contains(SceneObject.Find("Compliance")!.GetAllInChildren<Image>(), static image => image.Object.Name == "sheet");

        Dialogs.EnqueueErrorDialog(ErrorType.Default);
        Assert.IsType<ErrorDialog>(Dialogs.Current);
        Dialogs.EnqueueLoading();
        Dialogs.EnqueueTOSDialog(false, null);
        // The loading request made while the error is open leaves no entry in the queue. Only the
        // terms wait.
        Assert.Equal(["TOSDialog"], Dialogs.GetQueuedDialogNames());
    }

    [Fact]
    public void WhatCannotBeShownIsAnsweredWithAnErrorAndHoldsNobodyUp()
    {
        Dialogs.Enqueue(new BrokenDialog { OnResult = result => Told.Add($"broken {result.ResultType}") });
        Dialogs.EnqueuePolicyChangeDialog(
            new Notice(static _ => throw new InvalidOperationException("No texts.")), null, null, () => Told.Add("notice over"));
        // This callback throws when the terms are accepted. The videos dialog must open all the
        // same, so an exception in a caller's code may not stop the queue.
        Dialogs.EnqueueTOSDialog(false, _ => throw new InvalidOperationException("The caller has gone."));
        Dialogs.EnqueueVPPADialog(null);
        // The two dialogs that cannot be built are passed over without a frame running in between.
        Assert.IsType<TOSDialog>(Dialogs.Current);

        Tap("ACCEPT");
        Assert.IsType<VPPADialog>(Dialogs.Current);
        Assert.Contains("broken Error", Told);
        Assert.Contains("notice over", Told);
    }

    [Fact]
    public void WithoutAConnectionTheSameScreenComesBackWithWhatWasWritten()
    {
        Phone.IsOnline = false;
        Dialogs.EnqueueShowPersonalDataDialog(false, result => Told.Add($"address {result.Email}"), null);
        Host.RunFrames(3);
        Host.Type("anna@farm.com");
        // Several rounds show that repeated failures neither pile up dialogs nor lose the typed
        // address. While the error is open, the returning screen is not listed in the queue.
        for (var i = 0; i < 3; i++)
        {
            Tap("SUBMIT");
            Assert.IsType<ErrorDialog>(Dialogs.Current);
            Assert.Empty(Dialogs.GetQueuedDialogNames());
            Tap("OK");
            Assert.IsType<ShowPersonalDataDialog>(Dialogs.Current);
        }

        Phone.IsOnline = true;
        Tap("SUBMIT");
        Assert.Single(Told, "address anna@farm.com");
    }

    [Fact]
    public void AfterTheLastWordOnADeletionTheOthersWaitForWhatComesNext()
    {
        Dialogs.EnqueueDeletePersonalDataConfirmationDialog(result => Told.Add($"delete {result.ResultType}"), () => Told.Add("keep"));
        Dialogs.EnqueueErrorDialog(ErrorType.Default);
        Tap("YES");
        Assert.Equal("delete Success", Told[^2]);
        // The error dialog is waiting, yet nothing opens after the confirmed deletion. A loading
        // dialog may still open at once, and dismissing it releases the queue.
        Assert.Null(Dialogs.Current);
        Dialogs.EnqueueLoading();
        Assert.IsType<LoadingDialog>(Dialogs.Current);

        Dialogs.Dismiss();
        Assert.IsType<ErrorDialog>(Dialogs.Current);
        // After this call, dismissing the current dialog no longer opens the next one, even when
        // frames pass.
        Dialogs.HoldQueue();
        Dialogs.EnqueueVPPADialog(null);
        Dialogs.Dismiss();
        Host.RunFrames(3);
        Assert.Null(Dialogs.Current);
        Dialogs.ClearQueue();
        Assert.Empty(Dialogs.GetQueuedDialogNames());
    }

    [Fact]
    public void OnlyTheFirstAnswerOfADialogCounts()
    {
        Dialogs.EnqueueErrorDialog(ErrorType.Default, () => Told.Add("read"));
        Dialogs.EnqueueTOSDialog(false, null);
        Dialogs.Dismiss();
        // No frame has run since the first call, so this one must neither repeat the answer nor
        // close the terms dialog that comes next.
        Dialogs.Dismiss();
        Host.RunFrames(3);
        Assert.Single(Told, "read");
        Assert.IsType<TOSDialog>(Dialogs.Current);
    }

    [Fact]
    public void SomethingElseCanHaveItsTurn()
    {
        Action? end = null;
        Dialogs.EnqueueCallback(done => end = done, 2.5f);
        Dialogs.EnqueueVPPADialog(null);
        Host.Run(1);
        Assert.StartsWith("Callback_", ((DialogBaseAbstract)Dialogs.Current!).Name);
        end!();
        // A second call has no effect. The pause of 2.5 seconds starts when the callback ends, so
        // the next dialog is absent after 2.4 seconds and open after 2.6.
        end();
        Host.Run(2.4);
        Assert.Null(Dialogs.Current);
        Host.Run(0.2);
        Assert.IsType<VPPADialog>(Dialogs.Current);
    }

    [Fact]
    public void WithoutAPlaceForDialogsTheStartHearsOfItAtOnce()
    {
        Dialogs.Destroy();
        Phone.HasRoot = false;
        Assert.Throws<InvalidOperationException>(Dialogs.Initialize);
        // Without a root the request is still answered, with an error, so a caller does not wait
        // forever.
        Dialogs.EnqueueTOSDialog(false, result => Told.Add($"terms {result.ResultType}"));
        Host.RunFrames(2);
        Assert.Equal(["terms Error"], Told);

        Phone.HasRoot = true;
        Dialogs.Initialize();
        Dialogs.EnqueueTOSDialog(false, null);
        Assert.IsType<TOSDialog>(Dialogs.Current);
    }

    /// <summary>
    /// Fails while its content is built, which stands for a dialog that can never appear.
    /// </summary>
    private sealed class BrokenDialog : DialogAbstract<Result>
    {
        protected override UiBuilder Build() => throw new InvalidOperationException("The carpenter is ill.");
    }
}
