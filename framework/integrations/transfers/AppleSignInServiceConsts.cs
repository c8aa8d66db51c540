using Settings = Vrelworks.Framework.Core.Context.Context;

namespace Vrelworks.Framework.Services.AppleSignIn;

public static class AppleSignInServiceConsts
{
    public const string DefaultAud = "migration";
    public const string KeyPersistentPublisherMigrationAuthToken = "PublisherMigrationAuthToken";

    public static class Context
    {
        public const string Name = "ctx/applesignin";
        public const string KeyPublisherMigrationAud = "publisherMigrationAud";
    }

    public static class Config
    {
        /// <summary>The audience ("aud" claim) of the tokens that authenticate requests for the players' new Apple identifiers.</summary>
        public static List<string> PublisherMigrationAud =>
            Settings.GetInstance().TryGet<List<string>>(Context.Name, Context.KeyPublisherMigrationAud, out var audience, out _)
                ? audience
                : [DefaultAud];
    }

    public static class PublisherMigration
    {
        public static class Api
        {
            public const string EndPointAuthenticate = "/authenticate";
            public const string EndPointGetSIWATransfers = "/get-transfers-for-user";
            public const string EndPointCompleteSIWATransfers = "/complete-for-user";

            /// <summary>The request timeout, in seconds.</summary>
            public const float HttpTimeout = 15;
        }

        public static class SIWATransferStatus
        {
            public const string Initial = "INITIAL";
            public const string Generating = "GENERATING";
            public const string Generated = "GENERATED";
            public const string Consuming = "CONSUMING";
            public const string Consumed = "CONSUMED";
            public const string Transferring = "TRANSFERRING";
            public const string Completed = "COMPLETED";
            public const string Failed = "FAILED";
        }
    }
}
