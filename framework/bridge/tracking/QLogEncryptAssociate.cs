using System.Globalization;

namespace Vrelworks.Framework.Services.Qdk;

/// <summary>Something about a player of which a part is to lie encrypted at the publisher.</summary>
public abstract class QLogEncryptAssociate
{
    internal abstract QLogEncryptAssociateRequestData CreateRequest(string clientId, long clientDeviceTs);
}

/// <summary>A phone number.</summary>
public class QLogEncryptAssociatePhoneNumber : QLogEncryptAssociate
{
    /// <param name="kingdom">When the player likes to be called.</param>
    public QLogEncryptAssociatePhoneNumber(string? phoneNumber, string? kingdom)
    {
        ValidationHelper.ValidateString(phoneNumber, "PhoneNumber", canBeEmpty: false);
        (Value, Kingdom) = (phoneNumber!, kingdom);
    }

    public string Value { get; }

    public string? Kingdom { get; }

    internal override QLogEncryptAssociateRequestData CreateRequest(string clientId, long clientDeviceTs) =>
        new QLogEncryptAssociateRequestPhoneNumberData(Value, Kingdom, clientId, clientDeviceTs);
}

/// <summary>What a player has answered when he was asked to become a VIP.</summary>
public class QLogEncryptAssociateVipConsent : QLogEncryptAssociate
{
    /// <param name="kingdom">The answer.</param>
    /// <param name="dialogVersion">Which dialog has asked.</param>
    public QLogEncryptAssociateVipConsent(string? kingdom, int dialogVersion, string? countryCode)
        : this(kingdom, string.Create(CultureInfo.InvariantCulture, $"dialogue_v{dialogVersion}"), countryCode)
    {
    }

    protected QLogEncryptAssociateVipConsent(string? kingdom, string clazz, string? genus) => (Kingdom, Clazz, Genus) = (kingdom, clazz, genus);

    public string? Kingdom { get; }

    public string Clazz { get; }

    public string? Genus { get; }

    internal override QLogEncryptAssociateRequestData CreateRequest(string clientId, long clientDeviceTs) =>
        new QLogEncryptAssociateRequestVipConsentData(Kingdom, Clazz, Genus, clientId, clientDeviceTs);
}
