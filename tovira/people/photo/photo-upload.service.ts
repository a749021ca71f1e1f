/*
 * Offers the actions for an employee's photo and carries them out. A picture from the camera
 * service or a file from the chooser is tracked and then uploaded; a removal skips the tracking.
 * Both then pass through re-authentication and `RecordChangesService`, which calls back with the
 * approvers to make the actual request. Afterwards the cached photo is dropped and the employee is
 * loaded again.
 */
import { Injectable, inject } from '@angular/core';
import { withPayload } from '@frame/contracts';
import { GatewayClient } from '@frame/http';
import { DialogService } from '@frame/ui/dialog.service';
import { createAction } from '@ngrx/store';
import { AuthManagementService } from '@session/auth/auth-management.service';
import { PendoService, type AnalyticsEvent } from '@tovira/core/analytics/pendo.service';
import { EmployeeApiLoadEmployee, PLEmployeeService, type EmployeeId, type EmployeeRecord } from '@tovira/core/people';
import { findable } from '@tovira/core/http/record-writes';
import { WorkflowJobCode, type Approver, type WorkflowAnswer, type WorkflowSender } from '@tovira/core/workflow';
import type { AppBarAction } from '@tovira/ui';
import { combineLatest, map, type Observable } from 'rxjs';
import { EmployeeRightsService } from '../employee-rights.service';
import { CameraService, FRONT_CAMERA, JPEG_DATA, PictureSourceType } from '../records/camera.service';
import { RecordChangesService } from '../records/record-changes.service';
import { addressOf } from '../records/record-page';
import { HIGH_RISK_HEADERS, RecordPath } from '../records/records-api';

export const PhotoRemovedFromCache = createAction(
  '[Photo Upload] Removed a photo from cache',
  withPayload<{ id: EmployeeId }>(),
);

/**
 * Written as the comma-separated list that the `accept` attribute of a file input takes.
 */
export const PHOTO_TYPES = 'image/jpeg,image/png,image/gif';
const PHOTO_SIZE = 1024;

/**
 * Whatever isn't the camera is reported as picked from the album, including a file chosen in a
 * browser.
 */
export const PhotoUploadTrackEvent = (source: PictureSourceType): AnalyticsEvent => ({
  eventName:
    source === PictureSourceType.CAMERA
      ? 'Mobile - HR - Employee Photo taken on device'
      : 'Mobile - HR - Employee Photo picked from album',
});

@Injectable({ providedIn: 'root' })
export class PhotoApiService {
  private readonly gateway = inject(GatewayClient);

  /**
   * The photo needs a multipart body, whose fields hold only text or files, so the approvers
   * travel as a JSON string.
   */
  upload(id: EmployeeId, photo: File, approvers: Approver[]): Observable<WorkflowAnswer> {
    const body = new FormData();
    body.append('file', photo);
    body.append('approvers', JSON.stringify(approvers));
    return this.gateway.put(RecordPath.photo, body, { ...addressOf(id), headers: HIGH_RISK_HEADERS });
  }

  /**
   * No file is involved here, so the approvers go as a plain object in the body of the DELETE
   * request.
   */
  remove(id: EmployeeId, approvers: Approver[]): Observable<WorkflowAnswer> {
    return this.gateway.delete(RecordPath.photo, { ...addressOf(id), headers: HIGH_RISK_HEADERS, body: { approvers } });
  }
}

/** Sends a change of photo, once the user has confirmed who they are. */
@Injectable({ providedIn: 'root' })
export class PhotoUploadDataService {
  private readonly api = inject(PhotoApiService);
  private readonly auth = inject(AuthManagementService);
  private readonly changes = inject(RecordChangesService);
  private readonly dialogs = inject(DialogService);
  private readonly employees = inject(PLEmployeeService);

  /**
   * The request is passed on as a function, since the approvers are known only later, when
   * `submit` hands it over and it is called with them.
   */
  upload(id: EmployeeId, photo: File): void {
    this.auth.performHighRiskTask(
      () => void this.submit(id, photo, approvers => findable(this.api.upload(id, photo, approvers))),
    );
  }

  remove(id: EmployeeId): void {
    const question = { header: 'mobile.people.photo.confirmRemoval', confirm: 'pellora.RemoveButton' };
    this.auth.performHighRiskTask(async () => {
      // The question comes after re-authentication, inside the task. If the user declines, nothing
      // is submitted.
      if (await this.dialogs.confirm(question))
        await this.submit(id, null, approvers => findable(this.api.remove(id, approvers)));
    });
  }

  /**
   * Null data stands for a removal. A failure is caught here and told to the user, which is why
   * `upload` can discard the promise.
   */
  private submit(id: EmployeeId, data: File | null, send: WorkflowSender): Promise<void> {
    const reload = () => {
      // The cached photo goes first, so that it is gone by the time the returned actions cause
      // anything to load.
      this.employees.removeEmployeePhotoFromCache(id);
      return [PhotoRemovedFromCache({ id }), EmployeeApiLoadEmployee({ id })];
    };
    return this.changes
      .submit({ id, jobCode: WorkflowJobCode.Picture, data, send, reload })
      .catch((error: unknown) => this.changes.tellFailure(id, error));
  }
}

/** What the user can do with an employee's photo. */
@Injectable({ providedIn: 'root' })
export class PhotoUploadService {
  private readonly camera = inject(CameraService);
  private readonly data = inject(PhotoUploadDataService);
  private readonly rights = inject(EmployeeRightsService);
  private readonly pendoService = inject(PendoService);

  /**
   * Emits the permitted actions, with those that set a photo before the one that removes it.
   * `chooseFile` comes from the caller, because the file chooser is part of its view.
   */
  getActions({ id, photoId }: EmployeeRecord, chooseFile: () => void): Observable<AppBarAction[]> {
    const action = (translationKey: string, icon: string, handler: () => unknown) => ({
      label: { translationKey },
      icon,
      handler,
      // The file chooser and the window for re-authentication only open during a tap.
      needsTap: true,
    });
    // With a camera there are two sources, camera and album, and `chooseFile` is not used. Without
    // one, the file chooser is the only source.
    const sources = this.camera.isAvailable
      ? [
          action('mobile.people.photo.take', 'camera', () => this.takePicture(id, PictureSourceType.CAMERA)),
          action('mobile.people.photo.fromAlbum', 'add-photo', () =>
            this.takePicture(id, PictureSourceType.PHOTOLIBRARY),
          ),
        ]
      : [action('mobile.people.photo.choose', 'upload', chooseFile)];
    // Nothing is emitted until both rights have been answered. Setting a photo asks for the update
    // right if there is one and for the create right if not. With no photo and both rights
    // granted, only the sources are listed, as there is nothing to remove.
    return combineLatest([
      this.rights.may(id, {
        own: true,
        team: [photoId ? 'CORE_TEAM_EMPLOYEE_PHOTO_UPDATE' : 'CORE_TEAM_EMPLOYEE_PHOTO_CREATE'],
      }),
      this.rights.may(id, { own: true, team: ['CORE_TEAM_EMPLOYEE_PHOTO_DELETE'] }),
    ]).pipe(
      map(([canSet, canRemove]) => [
        ...(canSet ? sources : []),
        ...(canRemove && photoId ? [action('mobile.people.photo.remove', 'trash', () => this.data.remove(id))] : []),
      ]),
    );
  }

  /**
   * File choosers pass no source, so their files count as coming from the library; `takePicture`
   * names the real one.
   */
  handleValidFileSelected(id: EmployeeId, photo: File, source = PictureSourceType.PHOTOLIBRARY): void {
    this.pendoService.track(PhotoUploadTrackEvent(source));
    this.data.upload(id, photo);
  }

  private async takePicture(id: EmployeeId, sourceType: PictureSourceType): Promise<void> {
    const photo = await this.camera.getPicture({
      ...JPEG_DATA,
      sourceType,
      quality: 80,
      cameraDirection: FRONT_CAMERA,
      targetWidth: PHOTO_SIZE,
      targetHeight: PHOTO_SIZE,
    });
    // Without a picture, the action ends here, and neither an event nor an upload follows.
    if (photo) this.handleValidFileSelected(id, photo, sourceType);
  }
}
