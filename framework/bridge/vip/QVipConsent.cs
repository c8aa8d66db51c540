namespace Vrelworks.Framework.Services.Qdk;

public enum QVipConsentStatus
{
    Accepted = 0,
    Declined = 1,
}

public static class QVipConsentStatusExtension
{
    /// <summary>The answer as the publisher writes it.</summary>
    public static string ToConsentStringValue(this QVipConsentStatus status) => status switch
    {
        QVipConsentStatus.Accepted => "tos_accepted",
        QVipConsentStatus.Declined => "tos_declined",
        _ => throw new ArgumentOutOfRangeException(nameof(status), status, null),
    };
}

/// <summary>What a player has answered when he was asked to become a VIP.</summary>
public class QVipConsent
{
    private QVipConsent()
    {
    }

    public QVipConsentStatus? Status { get; private set; }

    /// <summary>Which dialog has asked, from 1.</summary>
    public int DialogVersion { get; private set; }

    public string? CountryCode { get; private set; }

    public bool Validate() => DialogVersion >= 1 && !string.IsNullOrEmpty(CountryCode) && Status != null;

    /// <summary>Fills one answer.</summary>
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

        /// <summary>The answer; throws when it is incomplete.</summary>
        public QVipConsent Build() => _consent.Validate() ? _consent : throw new ArgumentException(
            "Consent Data cannot be validated. Please provide all mandatory data: DialogVersion, CountryCode and Status");
    }
}
