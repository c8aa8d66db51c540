namespace Vrelworks.Framework.Services.Qdk;

public enum QVipConsentStatus
{
    Accepted = 0,
    Declined = 1,
}

public static class QVipConsentStatusExtension
{
    /// <summary>Returns the publisher's name for the status.</summary>
    public static string ToConsentStringValue(this QVipConsentStatus status) => status switch
    {
        QVipConsentStatus.Accepted => "tos_accepted",
        QVipConsentStatus.Declined => "tos_declined",
        _ => throw new ArgumentOutOfRangeException(nameof(status), status, null),
    };
}

/// <summary>The player's acceptance or rejection of the VIP programme's terms.</summary>
public class QVipConsent
{
    private QVipConsent()
    {
    }

    public QVipConsentStatus? Status { get; private set; }

    /// <summary>The version of the dialog in which the player decided, starting at 1.</summary>
    public int DialogVersion { get; private set; }

    public string? CountryCode { get; private set; }

    public bool Validate() => DialogVersion >= 1 && !string.IsNullOrEmpty(CountryCode) && Status != null;

    /// <summary>Builds the record of whether the player has accepted the VIP programme's terms.</summary>
    public class Builder
    {
        private readonly QVipConsent _consent = new();

        public Builder SetStatus(QVipConsentStatus value)
        {
            _consent.Status = value;
            return this;
        }

        public Builder SetDialogVersion(int value)
        {
            _consent.DialogVersion = value;
            return this;
        }

        public Builder SetCountryCode(string? value)
        {
            _consent.CountryCode = value;
            return this;
        }

        /// <summary>Returns the completed record. Throws an <see cref="ArgumentException"/> if a mandatory value is missing.</summary>
        public QVipConsent Build()
        {
            if (!_consent.Validate())
            {
                throw new ArgumentException(
                    "Consent Data cannot be validated. Please provide all mandatory data: DialogVersion, CountryCode and Status");
            }

            return _consent;
        }
    }
}
