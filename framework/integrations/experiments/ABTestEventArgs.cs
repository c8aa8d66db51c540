namespace Vrelworks.Framework.Services.ABTest;

public class ABTestEventArgs(ABTestInstanceData instanceData) : EventArgs
{
    public ABTestInstanceData InstanceData => instanceData;
}

public class ABTestErrorArgs(int errorCode, string errorMessage) : EventArgs
{
    public int ErrorCode => errorCode;

    public string ErrorMessage => errorMessage;
}
