/*
 * Checks which logger the publishing SDK ends up with when the optional module declared below can
 * or cannot be constructed. The test sets the static CanStart switch, then subscribes to the
 * console, and only then enables the SDK, because enabling it runs the module's constructor. It
 * compares both the type of the chosen logger and the errors and warnings logged on the way.
 */
using Nexo;
using Quenza.Ads.Publishing;
using Xunit;

namespace Publisher.Tests.Ads
{
    /// <summary>Tests the optional module that logs publishing events, and the fallback that is used without it.</summary>
    public sealed class EventLoggerTests : IDisposable
    {
        private readonly HeadlessHost _host = new();

        public void Dispose() => _host.Dispose();

        [Theory]
        [InlineData(true)]
        [InlineData(
            false,
            "Error: Exception creating instance via ReflectionHelper.TryResolve():",
            "Warning: Couldn't resolve Quenza.Ads.Publishing.PublishingEventLogger, fallback to DefaultEventLogger")]
        public void TheDefaultLoggerReplacesAModuleThatCannotStart(bool canStart, params string[] expectedMessages)
        {
            // Must be set before the SDK is enabled, since the constructor reads it at that
            // moment.
            PublishingEventLogger.CanStart = canStart;
            var messages = new List<string>();
            EngineConsole.MessageLogged += (message, _, kind) =>
            {
                if (kind is MessageKind.Error or MessageKind.Warning)
                {
                    messages.Add($"{kind}: {message}");
                }
            };

            // Enabling the publishing SDK starts the module.
            EventLogger.Instance.PublishingSdkEnabled = true;
            Assert.Equal(canStart, EventLogger.Instance.EventLoggerImp is PublishingEventLogger);
            // With canStart true, the params array is empty, so a single error or warning fails
            // the test. With false, the error must come before the warning.
            Assert.Equal(expectedMessages, messages);
        }
    }
}

namespace Quenza.Ads.Publishing
{
    /// <summary>The optional logging module. The SDK finds this class by its full name.</summary>
    public sealed class PublishingEventLogger : IEventLogger
    {
        public PublishingEventLogger()
        {
            // Throwing here is how the module fails to start. The SDK logs the failure and goes on
            // with its default logger.
            if (!CanStart)
            {
                throw new InvalidOperationException("It cannot start.");
            }
        }

        public static bool CanStart { get; set; }

        public void Initialize()
        {
        }

        public void Start(LogLevel logLevel)
        {
        }

        public void RefreshSession()
        {
        }

        public void LogEvent(PublishingEventWrapper logEvent)
        {
        }
    }
}
