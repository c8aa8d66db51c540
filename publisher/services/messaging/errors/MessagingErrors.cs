namespace Quenza.Qdk.Services.Messaging;

// Each operation has errors of its own. The first three have the same meaning and value everywhere.

/// <summary>Why a device could not be registered for push notifications.</summary>
public enum SavePushNotificationContactError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
    ResourceNotFound = -407,
}

/// <summary>Why a push notification was not sent.</summary>
public enum SendPushNotificationError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
    RequestThrottled = -4047,
}

/// <summary>Why a whole batch of push notifications was not sent.</summary>
public enum SendBatchPushNotificationError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>Why an e-mail address could not be registered.</summary>
public enum SaveEmailContactError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>Why an e-mail address could not be read.</summary>
public enum GetEmailContactError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>Why an e-mail was not sent.</summary>
public enum SendEmailError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>Why a whole batch of e-mails was not sent.</summary>
public enum SendBatchEmailError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>Why a notification from app to player was not sent.</summary>
public enum SendA2UError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>Why a whole batch of notifications from app to player was not sent.</summary>
public enum SendBatchA2UError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>Why it is unknown whether to ask for consent.</summary>
public enum ShowOptInConsentError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>Why a refusal to be asked again was not kept.</summary>
public enum SetConsentBackoffError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>Why consent to marketing e-mail could not be kept or read.</summary>
public enum OptInStatusError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>Why an operation on messages in the game failed.</summary>
public enum IamApiError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>Why the state of campaigns could not be read.</summary>
public enum GetCampaignStatusError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>Why it is unknown whether an address is verified.</summary>
public enum GetEmailVerificationStatusError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>Why the verification e-mail was not sent again.</summary>
public enum ResendEmailError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}
