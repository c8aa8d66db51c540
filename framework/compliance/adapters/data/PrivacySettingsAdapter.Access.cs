using System.Net;
using Vrelworks.Framework.Core.Network.UnifiedRestApi.Error;
using Vrelworks.Framework.Services.Compliance.UI;
using Names = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts.Analytics;

namespace Vrelworks.Framework.Services.Compliance;

/// <content>Access to the player's data. The player enters an e-mail address, then the code that is sent to it, and receives their data.</content>
public sealed partial class PrivacySettingsAdapter
{
    private void AskAddress(IDialogManager dialogManager, Action goBack, bool isUnknown = false) =>
        dialogManager.EnqueueShowPersonalDataDialog(isUnknown, result => HandleAccess(result, dialogManager, goBack), goBack);

    private void AskCode(string email, IDialogManager dialogManager, Action goBack, bool isRefused = false) =>
        dialogManager.EnqueueShowPersonalDataConfirmationDialog(email, isRefused, result => HandleAccess(result, dialogManager, goBack), goBack);

    private void HandleAccess(ShowPersonalDataDialogResult result, IDialogManager dialogManager, Action goBack)
    {
        if (result.ResultType != ResultType.Success)
        {
            logger.Debug("ShowPersonalData Dialog has dismissed with result {0}", result.ResultType);
            goBack();
            return;
        }

        switch (result.State)
        {
            case ShowPersonalDataState.SubmitEmail:
                Track(Names.ShowPersonalData, Names.SubmitEmail);
                dialogManager.EnqueueLoading();
                Rest.PostShowPersonalData(result.Email!, _ => AskCode(result.Email!, dialogManager, goBack), Fail);
                break;
            case ShowPersonalDataState.SubmitCode:
                Track(Names.ShowPersonalData, Names.SubmitCode);
                dialogManager.EnqueueLoading();
                Rest.PostVerifyMail(result.Email!, result.Code!, _ => dialogManager.EnqueueShowPersonalDataSuccessDialog(goBack), FailCode);
                break;
            case ShowPersonalDataState.RequestNewCode:
                Track(Names.ShowPersonalData, Names.RequestNewCode);
                AskAddress(dialogManager, goBack);
                break;
            case ShowPersonalDataState.EnterCode when !string.IsNullOrEmpty(result.Email):
                Track(Names.ShowPersonalData, Names.EnterCode);
                AskCode(result.Email, dialogManager, goBack);
                break;
            case ShowPersonalDataState.EnterCode:
                Track(Names.ShowPersonalData, Names.EnterCode);
                dialogManager.EnqueueLoading();
                Rest.PostGetUserData(data => FindAddress(data, dialogManager, goBack), Fail);
                break;
            default:
                throw new InvalidOperationException($"Unhandled ShowPersonalData State: {result.State}");
        }

        void FailCode(URApiError error)
        {
            if (error.StatusCode == (long)HttpStatusCode.Forbidden)
            {
                AskCode(result.Email!, dialogManager, goBack, isRefused: true);
            }
            else
            {
                Fail(error);
            }
        }

        void Fail(URApiError error)
        {
            logger.Error("The player's data could not be asked for: " + error.ErrorMessage);
            dialogManager.EnqueueErrorDialog(ErrorType.Default, goBack);
        }
    }

    private void FindAddress(ComplianceResponseBase data, IDialogManager dialogManager, Action goBack)
    {
        if (data.Userdata?.GetValueOrDefault("email") is string { Length: > 0 } email)
        {
            logger.Debug("The backend knows an address of the player.");
            AskCode(email, dialogManager, goBack);
        }
        else
        {
            logger.Debug("No email or UserData has found in UserData. Falling back to default dialog.");
            AskAddress(dialogManager, goBack, isUnknown: true);
        }
    }

    private void Track(string type, string step) => AnalyticsBinding?.Track(type, step);
}
