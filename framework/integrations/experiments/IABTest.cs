using Vrelworks.Framework.Logging;

namespace Vrelworks.Framework.Services.ABTest;

/// <summary>Implemented by the game to react when a player joins or leaves an A/B test.</summary>
public interface IABTest
{
    string TestSlug { get; }

    void RegisterSuccessHandler(ABTestInstanceData instanceData);

    void ExitTestHandler(string testKey, string testSlug);
}

public abstract class AbstractABTest(string testSlug) : IABTest
{
    public string TestSlug => testSlug;

    public abstract void RegisterSuccessHandler(ABTestInstanceData instanceData);

    public abstract void ExitTestHandler(string testKey, string testSlug);
}

/// <summary>An A/B test that only logs its calls.</summary>
public class MockABTest() : AbstractABTest("mock_test_impl_key")
{
    private readonly Logger _logger = Logger.Factory.Create<MockABTest>();

    public override void RegisterSuccessHandler(ABTestInstanceData instanceData) =>
        _logger.Debug("AB TEST REGISTERED [key {0}, slug: {1}]", instanceData.testKey, instanceData.testSlug);

    public override void ExitTestHandler(string testKey, string testSlug) =>
        _logger.Debug("AB TEST LEFT [key {0}, slug: {1}]", testKey, testSlug);
}
