/*
 * Turns compliance steps into analytics events and sends them through the analytics service.
 * Callers either report a step directly with one of the Track methods or pass a dialog, whose own
 * tracking options and event name then decide whether and how it is reported. Both routes end in
 * TrackEvent with a dictionary of parameters.
 */
using Vrelworks.Framework.Logging;
using Vrelworks.Framework.Services.Analytics;
using Vrelworks.Framework.Services.Compliance.UI;
using Names = Vrelworks.Framework.Services.Compliance.ComplianceServiceConsts.Analytics;

namespace Vrelworks.Framework.Services.Compliance;

/// <inheritdoc cref="IAnalyticsBinding"/>
public sealed class AnalyticsBinding(IAnalyticsService service) : IAnalyticsBinding
{
    private readonly Logger _logger = Logger.Factory.Create<AnalyticsBinding>();

    public void Track(string type, string step, string? legalVersion = null)
    {
        var parameters = new Dictionary<string, string?>
        {
            [Names.Type] = type,
            [Names.Step] = step,
            [Names.SdkVersion] = ComplianceServiceConsts.SdkVersion,
        };
        // Left out if null or empty, so the event has no blank parameter.
        AddIfNotEmpty(parameters, Names.LegalVersion, legalVersion);
        service.TrackEvent(Names.Event, parameters);
    }

    public void TrackConsent(string screen, string step, string? status = null, string? accessType = null)
    {
        var parameters = new Dictionary<string, string?>
        {
            [Names.Screen] = screen,
            [Names.Step] = step,
            [Names.SdkVersion] = ComplianceServiceConsts.SdkVersion,
        };
        AddIfNotEmpty(parameters, Names.Status, status);
        AddIfNotEmpty(parameters, Names.AccessType, accessType);
        service.TrackEvent(Names.ConsentFunnel, parameters);
    }

    /// <summary>
    /// Unlike the other events, this one carries no SDK version. Only a null ageInput is left out;
    /// an empty string is sent as it is.
    /// </summary>
    public void TrackAgeGate(string screen, string type, string? ageInput = null)
    {
        var parameters = new Dictionary<string, string?> { [Names.Screen] = screen, [Names.Type] = type };
        if (ageInput != null)
        {
            parameters[Names.AgeInput] = ageInput;
        }

        service.TrackEvent(Names.AgeGateEvent, parameters);
    }

    public void TrackDialogOpened(IDialogBase dialog) => TrackDialog(dialog, AnalyticsOptions.OnOpen, "DialogOpen", Names.Visible);

    public void TrackDialogDismissed(IDialogBase dialog) => TrackDialog(dialog, AnalyticsOptions.OnDismiss, "DialogDismiss", Names.Close);

    private static void AddIfNotEmpty(Dictionary<string, string?> parameters, string parameterName, string? value)
    {
        if (!string.IsNullOrEmpty(value))
        {
            parameters[parameterName] = value;
        }
    }

    /// <summary>
    /// Opening and dismissing share this path and differ in the option they require and the step
    /// they send. A dialog with only OnOpen set is tracked when it opens, while its dismissal just
    /// leaves a debug line.
    /// </summary>
    private void TrackDialog(IDialogBase dialog, AnalyticsOptions requiredOption, string stateName, string step)
    {
        var options = dialog.TrackingOptions;
        // Checked first so that dialogs which opted out leave no log entry.
        if (options == AnalyticsOptions.NoTracking)
        {
            return;
        }

        if (!options.HasFlag(requiredOption))
        {
            _logger.Debug("'{0}' is not tracked for {1} state.", dialog.GetType().Namespace, stateName);
        }
        else if (string.IsNullOrEmpty(dialog.TrackEventName))
        {
            // The dialog asked for tracking but has no event name, so it gets a warning instead of
            // an event without a type.
            _logger.Warn("There is no Analytics event has been defined for Dialog ({0}): {1}", stateName, dialog.GetType().Name);
        }
        else if (options.HasFlag(AnalyticsOptions.AgeGateTracking))
        {
            // The dialog's event name becomes the screen and the step becomes the type, whereas
            // Track below sends the name as the type.
            TrackAgeGate(dialog.TrackEventName, step);
        }
        else
        {
            Track(dialog.TrackEventName, step);
        }
    }
}
