namespace Quenza.Qdk.Services.Messaging;

// Each operation has its own errors. The first three have the same meanings and values in every enum.

/// <summary>The reason why a device could not be registered for push notifications.</summary>
public enum SavePushNotificationContactError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
    ResourceNotFound = -407,
}

/// <summary>The reason why a push notification was not sent.</summary>
public enum SendPushNotificationError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
    RequestThrottled = -4047,
}

/// <summary>The reason why an entire batch of push notifications was not sent.</summary>
public enum SendBatchPushNotificationError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>The reason why an e-mail address could not be registered.</summary>
public enum SaveEmailContactError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>The reason why an e-mail address could not be read.</summary>
public enum GetEmailContactError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>The reason why an e-mail was not sent.</summary>
public enum SendEmailError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>The reason why an entire batch of e-mails was not sent.</summary>
public enum SendBatchEmailError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>The reason why an app-to-user notification was not sent.</summary>
public enum SendA2UError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>The reason why an entire batch of app-to-user notifications was not sent.</summary>
public enum SendBatchA2UError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>The reason why the service could not determine whether to ask for consent.</summary>
public enum ShowOptInConsentError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>The reason why the next question about marketing e-mail could not be postponed.</summary>
public enum SetConsentBackoffError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>The reason why the consent to marketing e-mail could not be stored or read.</summary>
public enum OptInStatusError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>The reason why an operation on in-game messages failed.</summary>
public enum IamApiError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>The reason why the campaign status could not be read.</summary>
public enum GetCampaignStatusError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>The reason why the service could not determine whether an e-mail address is verified.</summary>
public enum GetEmailVerificationStatusError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}

/// <summary>The reason why the verification e-mail was not sent again.</summary>
public enum ResendEmailError
{
    Unknown = -1,
    PreconditionFailure = -2,
    InternalError = -3,
}
